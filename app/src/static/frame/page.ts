/** The host adds this function to every page; it takes [message, ...values] as JSON. */
declare const postToHost: (message: string) => void

export const tellHost = (...message: unknown[]) => postToHost(JSON.stringify(message))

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
