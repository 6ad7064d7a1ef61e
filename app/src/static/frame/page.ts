declare global {
  /** The host adds this function to every page, to this one a moment after its start; it takes [message, ...values] as JSON. */
  var postToHost: ((message: string) => void) | undefined
}

export const tellHost = (...message: unknown[]) => globalThis.postToHost?.(JSON.stringify(message))

export const application = document.querySelector('iframe')!

export function element<Name extends keyof HTMLElementTagNameMap>(
  name: Name,
  properties: Partial<HTMLElementTagNameMap[Name]> = {},
  ...contents: (Node | string)[]
): HTMLElementTagNameMap[Name] {
  const made = Object.assign(document.createElement(name), properties)
  made.append(...contents)
  return made
}
