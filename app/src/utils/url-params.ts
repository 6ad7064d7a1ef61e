/** The parameters of an address, by default of the window's page. */
export class UrlParams {
  #values = new Map<string, string>()

  parse(url?: string): void {
    this.#values.clear()
    const query = url ? /\?(.*)/s.exec(url)?.[1] : location.search.slice(1)
    for (const piece of query?.trimEnd().split('&').filter(Boolean) ?? []) {
      const [name, value = ''] = piece.split('=')
      this.#values.set(decodeURIComponent(name), decodeURIComponent(value))
    }
  }

  get(name: string): string | undefined {
    return this.#values.get(name)
  }
}
