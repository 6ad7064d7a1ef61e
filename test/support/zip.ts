/** A file of an archive: its text, or what an archive may also say of it. */
type Entry = string | { text: string; mode?: number; claimedSize?: number }

export const asLink = (target: string): Entry => ({ text: target, mode: 0o120777 })

/** An archive of uncompressed files by their names, whatever these are. */
export function zipOf(files: Record<string, Entry>): Buffer {
  const contents: Buffer[] = []
  const directory: Buffer[] = []
  let offset = 0
  for (const [name, entry] of Object.entries(files)) {
    const { text, mode = 0o100644, claimedSize } = typeof entry === 'string' ? { text: entry } : entry
    const size = claimedSize ?? Buffer.byteLength(text)
    const sizes = [0, size, size, Buffer.byteLength(name)]
    const local = Buffer.alloc(30)
    local.writeUInt32LE(0x04034b50)
    const central = Buffer.alloc(46)
    central.writeUInt32LE(0x02014b50)
    central.writeUInt16LE(3 << 8, 4) // made by Unix: the upper half of the attributes is the mode
    for (const [index, value] of sizes.entries()) {
      local.writeUInt32LE(value, 14 + 4 * index)
      central.writeUInt32LE(value, 16 + 4 * index)
    }
    central.writeUInt32LE((mode << 16) >>> 0, 38)
    central.writeUInt32LE(offset, 42)
    const file = Buffer.concat([local, Buffer.from(name + text)])
    contents.push(file)
    directory.push(central, Buffer.from(name))
    offset += file.length
  }
  const entries = Buffer.concat(directory)
  const end = Buffer.alloc(22)
  end.writeUInt32LE(0x06054b50)
  for (const place of [8, 10]) end.writeUInt16LE(Object.keys(files).length, place)
  end.writeUInt32LE(entries.length, 12)
  end.writeUInt32LE(offset, 16)
  return Buffer.concat([...contents, entries, end])
}
