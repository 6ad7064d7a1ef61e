/** Puts the values in place of "{0}", "{1}" and so on; a placeholder without a value stays. */
export function format(template: string, ...values: unknown[]): string {
  return template.replace(/\{(\d+)\}/g, (placeholder, n) => (n in values ? String(values[n]) : placeholder))
}

/** The line, counted from 0, of a character offset. Beyond the end of a list of lines there is none. */
export function offsetToLineNum(textOrLines: string | string[], offset: number): number | undefined {
  if (typeof textOrLines === 'string') return textOrLines.slice(0, offset).split('\n').length - 1
  let end = 0
  for (const [number, line] of textOrLines.entries()) {
    end += line.length + 1
    if (offset < end) return number
  }
  return offset === end ? textOrLines.length - 1 : undefined
}
