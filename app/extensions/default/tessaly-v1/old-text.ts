import { files } from 'tessaly/platform/files.js'

/** The text of an older file. What isn't UTF-8 is in the encoding that its first line declares. */
export function readOldText(path: string): string {
  const text = files.readText(path)
  if (!/[\uFFFD\0]/.test(text)) return text
  const bytes = files.readBytes(path)
  const isWide = bytes.subarray(0, 4).includes(0) // UTF-16 has two bytes for each letter
  return (isWide ? undefined : decode(bytes, 'utf-8')) ?? decodeAsDeclared(bytes)
}

function decodeAsDeclared(bytes: Uint8Array): string {
  const firstLine = new TextDecoder('latin1').decode(bytes.subarray(0, 400)).replaceAll('\0', '')
  const encoding = /<\?xml[^>]*\sencoding\s*=\s*["']([^"']+)/.exec(firstLine)?.[1] ?? 'utf-8'
  const beginsWithHigherByte = bytes[0] === 0 || bytes[0] === 0xfe
  const text = decode(bytes, /^utf-16$/i.test(encoding) && beginsWithHigherByte ? 'utf-16be' : encoding)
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
