import semver from 'semver'
import { type ErrorValue, type ExtensionManifest, isExtensionName } from './installation.js'
import { fetchSafely, Refusal } from './safe-fetch.js'

export interface Release {
  version: string
  /** "2027-03-07T12:00:00Z" */
  published?: string
  /** The range of API versions that it works with stands in one of these. */
  tessaly?: string
  engines?: { tessaly?: string }
}

export interface RegistryEntry {
  /** The manifest of the newest release. */
  metadata: ExtensionManifest & { version: string }
  /** "github:ann" */
  owner?: string
  /** The newest last. */
  versions?: Release[]
}

const MOST_CHARACTERS = 5e7

/** The entries by extension, or why nobody asks for them. */
export type RegistryAnswer = { entries: Record<string, RegistryEntry> } | { error: ErrorValue }

/** Asks the registry for its entries. Gives up when nothing arrives for `patience` milliseconds. */
export async function fetchRegistry(
  address: string,
  version: string,
  patience = 10_000,
): Promise<RegistryAnswer> {
  const controller = new AbortController()
  const timer = setTimeout(() => controller.abort(), patience)
  try {
    const url = new URL(address)
    url.searchParams.set('version', version)
    const response = await fetchSafely(url, controller.signal)
    if (response.status !== 200) throw new Error(`The registry answers: ${response.status}`)
    let text = ''
    const decoder = new TextDecoder()
    for await (const chunk of response.body as any) {
      timer.refresh()
      text += decoder.decode(chunk, { stream: true })
      if (text.length > MOST_CHARACTERS) throw new Error("The registry's answer is too long.")
    }
    return { entries: soundEntries(JSON.parse(text)) }
  } catch (error) {
    if (error instanceof Refusal) return { error: error.value }
    throw error
  } finally {
    clearTimeout(timer)
    controller.abort() // nobody takes the rest
  }
}

/** Leaves out what couldn't be installed: entries with a wrong name, and releases without a version. */
function soundEntries(document: Record<string, RegistryEntry>): Record<string, RegistryEntry> {
  const entries = Object.entries(document).flatMap(([id, entry]) => {
    if (!isExtensionName(id) || entry?.metadata?.name !== id) return []
    const isSound = (release?: Release) => Boolean(semver.valid(release?.version))
    const versions = Array.isArray(entry.versions) ? entry.versions.filter(isSound) : []
    const version = semver.valid(entry.metadata.version) ?? versions.at(-1)?.version
    if (!version) return []
    const metadata = { ...entry.metadata, version }
    return [[id, { ...entry, metadata, versions: versions.length > 0 ? versions : undefined }]]
  })
  return Object.fromEntries(entries)
}
