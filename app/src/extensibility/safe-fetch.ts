import type { ErrorValue } from './installation.js'

/** Why nothing is fetched or installed. */
export class Refusal extends Error {
  constructor(readonly value: ErrorValue) {
    super(String(value))
  }
}

const isThisMachine = ({ hostname }: URL) => ['localhost', '127.0.0.1', '[::1]'].includes(hostname)

/** Follows redirects, but only from one safe address to another, and never from elsewhere to this machine. */
export async function fetchSafely(address: string | URL, signal: AbortSignal): Promise<Response> {
  let url = safeUrl(address)
  for (let steps = 0; steps < 20; steps++) {
    const response = await fetch(url, { redirect: 'manual', cache: 'no-store', signal })
    const target = response.headers.get('location')
    if (!target || ![301, 302, 303, 307, 308].includes(response.status)) return response
    await response.body?.cancel()
    const next = safeUrl(target, url)
    if (isThisMachine(next) && !isThisMachine(url)) throw new Refusal('UNSUPPORTED_PROTOCOL')
    url = next
  }
  throw new Refusal('NO_SERVER_RESPONSE')
}

/** Nobody on the way can change what comes from an https address, or from this machine. */
function safeUrl(address: string | URL, base?: URL): URL {
  if (!URL.canParse(String(address), base?.href)) throw new Refusal('MALFORMED_URL')
  const url = new URL(address, base)
  if (!url.hostname) throw new Refusal('MALFORMED_URL')
  if (url.protocol === 'https:' || (url.protocol === 'http:' && isThisMachine(url))) return url
  throw new Refusal('UNSUPPORTED_PROTOCOL')
}
