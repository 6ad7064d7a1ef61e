import { files } from '../platform/files.js'
import { host } from '../platform/host.js'
import { Strings } from '../strings.js'
import { format } from '../utils/string-utils.js'
import {
  canUpdate,
  type ErrorValue,
  type InstallOptions,
  type InstallResult,
  type ValidationResult,
} from './installation.js'
import type { ValidationOptions } from './package-validator.js'

/** An installation that runs. Its promise breaks with an error value, "CANCELED" after a cancel. */
export interface InstallHandle {
  promise: Promise<InstallResult>
  /** Possible while the package is downloaded; later it does nothing. */
  cancel(): void
}

/**
 * Installs the package that lies at an address; with `id`, only if it is that extension. What is installed already stays
 * as it is: the answer says how the two compare, and the package is kept at `localPath` for an update.
 */
export function installFromURL(address: string, id?: string): InstallHandle {
  const download = crypto.randomUUID()
  return {
    promise: downloadAndInstall(download, address, id),
    cancel: () => void host.request('abort-download', download),
  }
}

async function downloadAndInstall(download: string, address: string, id?: string): Promise<InstallResult> {
  const { url, nameHint } = codeHostURLFilter(address)
  const answer = await host.request<{ localPath: string } | { error: ErrorValue }>(
    'download-extension',
    download,
    url,
  )
  if ('error' in answer) throw answer.error
  let isKept = false
  try {
    const result = await install(answer.localPath, { nameHint, id })
    if (result.errors.length > 0) throw result.errors[0]
    isKept = canUpdate(result)
    return result
  } finally {
    if (!isKept) files.remove(answer.localPath)
  }
}

/** A fresh extension is announced at once; it works when the program has started again. */
export async function install(file: string, options: InstallOptions): Promise<InstallResult> {
  const result = await host.request<InstallResult>('install-extension', file, options)
  const { installationStatus, name, installedTo } = result
  if (installationStatus === 'INSTALLED')
    await app.extensionLoader.loadExtension(name!, { baseUrl: installedTo! }, 'main').catch(error => {
      console.error(error)
      throw 'ERROR_LOADING'
    })
  return result
}

/** Replaces what is installed by a package that was kept for it, and breaks with a list of errors. */
export async function installUpdate(file: string, nameHint: string): Promise<InstallResult> {
  try {
    const result = await host.request<InstallResult>('update-extension', file, { nameHint })
    if (result.installationStatus !== 'INSTALLED') throw result.errors
    return result
  } finally {
    files.remove(file)
  }
}

/** Looks at a package without installing it. */
export const validate = (file: string, options?: ValidationOptions) =>
  host.request<ValidationResult>('validate-extension', file, options)

export const remove = (folder: string) => host.request<void>('remove-extension', folder)

/** What the user reads about an error value. */
export function formatError(error: unknown): string {
  const [code, ...values] = [error].flat()
  const text = Object.entries(Strings).find(([key]) => key === code)?.[1]
  if (!text) console.error('Unknown installation error', error)
  return format(text ?? Strings.UNKNOWN_ERROR, ...values)
}

/**
 * The address of a repository on GitHub leads to an archive of its main branch, whatever that is called. So does the one
 * to clone it from, which ends with ".git".
 */
export function codeHostURLFilter(address: string): { url: string; nameHint: string } {
  if (!URL.canParse(address)) return { url: address, nameHint: '' }
  const url = new URL(address)
  const [, owner, repository, rest] = /^\/([^/]+)\/([^/]+?)(?:\.git)?(\/.*)?$/.exec(url.pathname) ?? []
  const isRepository = /^(www\.)?github\.com$/.test(url.hostname) && repository
  if (isRepository && /^\/?$/.test(rest ?? ''))
    return { url: `${url.origin}/${owner}/${repository}/archive/HEAD.zip`, nameHint: repository }
  if (isRepository && /^\/archive\/(HEAD|master)\.zip$/.test(rest))
    return { url: address, nameHint: repository }
  return { url: address, nameHint: url.pathname }
}
