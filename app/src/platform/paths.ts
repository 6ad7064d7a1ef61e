/**
 * Paths as plain text, alike in the host and in a window. Both "/" and "\" part folders. A drive letter is a root, and on
 * Windows so is "\\server\share".
 */

const separator = /[\\/]/
const localRoot = /^(?:[A-Za-z]:)?[\\/]+|^[A-Za-z]:/
const share = /^[\\/]{2}[^\\/]+[\\/]*[^\\/]*[\\/]*/

/** Elsewhere two separators in front mean the same as one. */
const isOnNetwork = (path: string) =>
  /^win/i.test(globalThis.process?.platform ?? navigator.platform) && share.test(path)

const rootOf = (path: string, start = path) => (isOnNetwork(start) ? share : localRoot).exec(path)?.[0] ?? ''

export const isAbsolute = (path: string) => rootOf(path) !== ''

export function join(...parts: string[]): string {
  const given = parts.filter(Boolean)
  const joined = given.join('/')
  const root = rootOf(joined, given[0]) // "/" and "server" make no network path
  const names: string[] = []
  for (const name of joined.slice(root.length).split(separator)) {
    if (name === '..' && names.length > 0 && names.at(-1) !== '..') names.pop()
    else if (name && name !== '.' && !(name === '..' && root)) names.push(name)
  }
  return root.replaceAll('\\', '/').replace(/\/+$/, '/') + names.join('/') || '.'
}

/** The first absolute part from the right decides where the path begins. */
export function resolve(...parts: string[]): string {
  const start = parts.findLastIndex(isAbsolute)
  return join(...parts.slice(Math.max(start, 0)))
}

export function dirname(path: string): string {
  const root = rootOf(path)
  return root + path.slice(root.length).replace(/[\\/]*[^\\/]*[\\/]*$/, '') || '.'
}

export function basename(path: string, ending = ''): string {
  const name =
    path
      .replace(/[\\/]+$/, '')
      .split(separator)
      .at(-1) ?? ''
  return ending && name !== ending && name.endsWith(ending) ? name.slice(0, -ending.length) : name
}

/** With its point; empty for names like "README" and ".profile". */
export const extname = (path: string) => /[^\\/](\.[^.\\/]*)$/.exec(path)?.[1] ?? ''

/** The path that a "file://" address means, decoded; null for any other address. */
export function pathOfUrl(url: string): string | null {
  if (!/^file:/i.test(url)) return null
  const { host, pathname } = new URL(url)
  const path = decodeURIComponent(pathname)
  const remote = `//${host}${path}`
  if (host && isOnNetwork(remote)) return remote
  return /^\/[A-Za-z]:/.test(path) ? path.slice(1) : path
}

export function fileUrl(path: string): string {
  const encoded = path.split(separator).map(encodeURIComponent).join('/')
  if (isOnNetwork(path)) return `file:${encoded}`
  return `file://${encoded.startsWith('/') ? '' : '/'}${encoded.replace(/^(\/?[A-Za-z])%3A/, '$1:')}`
}

/** Of routes, which lead from the beginnings of addresses to folders, the one that counts for an address: the longest. */
export function routeOf(
  routes: Record<string, string>,
  address: string,
): [start: string, folder: string] | undefined {
  const fitting = Object.entries(routes).filter(([start]) => address.startsWith(start))
  return fitting.sort(([a], [b]) => b.length - a.length)[0]
}

// biome-ignore lint/suspicious/noControlCharactersInRegex: those are what must go
const unfit = /[\\/:*?"<>|\u0000-\u001f\u0080-\u009f]+/g

/** A text that can be a file name on every system: "Orders::Main" becomes "Orders-Main". */
export function sanitizeFileName(name: string): string {
  const safe = name
    .replace(unfit, (part, start) => (start > 0 && start + part.length < name.length ? '-' : ''))
    .replace(/^\.+$|[. ]+$/, '')
  return /^(con|prn|aux|nul|com\d|lpt\d)(\..*)?$/i.test(safe) ? '' : fittingName(safe)
}

/** Adds an ending to a file name and cuts the name so that both fit: file systems take 255 bytes. */
export function fittingName(name: string, ending = ''): string {
  const room = Math.max(255 - new TextEncoder().encode(ending).length, 0)
  const { read } = new TextEncoder().encodeInto(name, new Uint8Array(room)) // stops before half a character
  return name.slice(0, read) + ending
}
