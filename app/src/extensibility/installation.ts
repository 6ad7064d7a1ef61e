/** What the host and its windows tell each other about packages. */

/** A code of `Strings`, or a code followed by what its text has room for. */
export type ErrorValue = string | [code: string, ...values: unknown[]]

export type InstallationStatus =
  | 'INSTALLED'
  | 'FAILED'
  /** Installed before, and there is no manifest to compare versions with. */
  | 'ALREADY_INSTALLED'
  | 'SAME_VERSION'
  /** The package is older than what is installed, or newer. */
  | 'OLDER_VERSION'
  | 'NEEDS_UPDATE'

/** Nothing has changed yet, but the package can take the place of what is installed. */
export const canUpdate = ({ installationStatus }: InstallResult) =>
  !['INSTALLED', 'FAILED'].includes(installationStatus)

export interface Person {
  name: string
  email?: string
  url?: string
}

/** An extension's package.json, as it comes: only `name` and `version` have been looked at. */
export interface ExtensionManifest {
  name: string
  version?: string
  title?: string
  description?: string
  author?: Person | string
  contributors?: Person[]
  keywords?: string[]
  homepage?: string
  issues?: string
  /** `tessaly` is the range of API versions that the extension works with. */
  engines?: { tessaly?: string }
}

export interface ValidationResult {
  /** Empty when the package may be installed. */
  errors: ErrorValue[]
  /** Null for a package without a manifest. */
  metadata?: ExtensionManifest | null
  /** The folder within the package that holds the extension; '' when the package holds it directly. */
  commonPrefix?: string
}

export interface InstallResult extends ValidationResult {
  installationStatus: InstallationStatus
  /** The package file. */
  localPath: string
  name?: string
  installedTo?: string
  /** Only when that is newer than the package. */
  installedVersion?: string
}

export interface InstallOptions {
  /** A path or file name that tells the extension's name when the package has no manifest. */
  nameHint?: string
  /** The extension that was asked for: the package must be of that name. */
  id?: string
}

/** The file that a new extension holds until the program has ended: windows opened before then don't load it. */
export const WAITING = '.waiting'

/** Names of extensions are names of folders and parts of addresses. */
export const isExtensionName = (name: unknown): name is string =>
  typeof name === 'string' && /^[a-z0-9][a-z0-9._-]*$/.test(name)
