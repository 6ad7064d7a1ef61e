const series = (name: string, last: number) => Array.from({ length: last + 1 }, (_, number) => name + number)

/** The papers that a document can have; their case doesn't count. */
export const pageSizes = [
  ...['4A0', '2A0', ...series('A', 10), ...series('B', 10), ...series('C', 10)],
  ...[...series('RA', 4), ...series('SRA', 4)],
  ...['Executive', 'Folio', 'Legal', 'Letter', 'Tabloid'],
]
