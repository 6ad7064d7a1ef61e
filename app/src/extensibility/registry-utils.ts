import semver from 'semver'
import { format } from '../utils/string-utils.js'
import type { RegistryEntry, Release } from './extension-registry.js'
import type { ExtensionManifest } from './installation.js'

export interface Compatibility {
  isCompatible: boolean
  /** The newest release that works with this program. */
  compatibleVersion?: string
  isLatestVersion?: boolean
  /** Whether the newest release waits for a newer program, or was made for an older one. */
  requiresNewer?: boolean
}

/** Whether an entry of the registry has a release for an API version, and which. */
export function getCompatibilityInfo(entry: RegistryEntry, apiVersion: string): Compatibility {
  const releases = entry.versions ?? [entry.metadata]
  const rangeOf = (release: Release) => release.tessaly || release.engines?.tessaly
  const isFitting = (release: Release) => {
    const range = rangeOf(release)
    return !range || semver.satisfies(apiVersion, range)
  }
  const newest = releases.at(-1)!
  if (isFitting(newest))
    return { isCompatible: true, compatibleVersion: newest.version, isLatestVersion: true }
  const range = semver.validRange(rangeOf(newest))
  const requiresNewer = range ? semver.ltr(apiVersion, range) : undefined
  const fitting = releases.findLast(isFitting)
  if (!fitting) return { isCompatible: false, requiresNewer }
  return { isCompatible: true, compatibleVersion: fitting.version, isLatestVersion: false, requiresNewer }
}

/** Where the package of a release lies. */
export const getExtensionURL = (id: string, version: string) => format(app.config.extension_url, id, version)

/** The latest publications first; entries that tell no time come last. */
export function sortRegistry(entries: RegistryEntry[]): RegistryEntry[] {
  const timeOf = ({ versions }: RegistryEntry) => Date.parse(versions?.at(-1)?.published ?? '') || -Infinity
  const times = new Map(entries.map(entry => [entry, timeOf(entry)]))
  return entries.toSorted((a, b) => (times.get(a) === times.get(b) ? 0 : times.get(b)! - times.get(a)!))
}

/** The day of the newest release. */
export const lastVersionDate = ({ versions }: { versions?: Release[] }) =>
  String(versions?.at(-1)?.published ?? '').split('T')[0]

/** "github:ann" is Ann's account at GitHub; an owner without a colon is a user's name. */
function accountOf(owner?: string): [service: string, user: string] {
  const parts = String(owner ?? '').split(':')
  return parts.length > 1 ? [parts[0], parts[1]] : ['', parts[0]]
}

export const formatUserId = (owner?: string) => accountOf(owner)[1]

/** The page of whoever publishes the extension. */
export function ownerLink(owner?: string): string | undefined {
  const [service, user] = accountOf(owner)
  return service === 'github' && user ? `https://github.com/${encodeURIComponent(user)}` : undefined
}

export function authorName({ author }: ExtensionManifest, owner?: string): string {
  return (typeof author === 'string' ? author : author?.name) || formatUserId(owner)
}
