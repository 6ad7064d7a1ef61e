import { files } from 'tessaly/platform/files.js'

/** The text of an older file. What isn't UTF-8 is in the encoding that its first line declares. */
export function readOldText(path: string): string {
  const text = files.readText(path)
  if (!text.includes('\uFFFD')) return text
  const bytes = files.readBytes(path)
  return decode(bytes, 'utf-8') ?? decodeAsDeclared(bytes)
}

function decodeAsDeclared(bytes: Uint8Array): string {
  const firstLine = new TextDecoder('latin1').decode(bytes.subarray(0, 200))
  const encoding = /^<\?xml[^>]*\sencoding\s*=\s*["']([^"']+)/.exec(firstLine)?.[1] ?? 'utf-8'
  const text = decode(bytes, encoding)
  if (text === undefined) throw new Error(`Its letters can't be read in the encoding "${encoding}".`)
  return text
}

/** Undefined for letters of another encoding, and for encodings that nobody knows. */
function decode(bytes: Uint8Array, encoding: string): string | undefined {
  try {
    return new TextDecoder(encoding, { fatal: true }).decode(bytes)
  } catch {
    return undefined
  }
}
