import { EventEmitter, once } from 'node:events'
import type { Keeper } from './documents.js'
import type { Session } from './pipe.js'
import { type Answer, FileRequests, failure, json, type Site } from './requests.js'

/** How a page begins, what it loads, and who answers its messages. */
export interface PageSetup {
  /** Runs in the page before any other script. */
  script: string
  site: Site
  answer(message: string, values: unknown[]): unknown
  keeper(): Keeper | undefined
}

/** The browser stops listening, for ever, when a message has more than 100 MB. */
const fitting = (answer: Answer) =>
  answer.body.length < 95e6 ? answer : failure(new Error('The answer is too long for a page.'))

/** The host's end of one page: serves its files, takes its messages and answers its calls. */
export class Page {
  readonly #files: FileRequests
  readonly #progress = new EventEmitter()
  /** One-way messages taken so far. */
  #taken = 0

  constructor(
    readonly session: Session,
    readonly setup: PageSetup,
  ) {
    this.#files = new FileRequests(setup.keeper)
    session.on('Fetch.requestPaused', event => this.#serve(event))
    session.on('Runtime.bindingCalled', ({ payload }) => this.#take(JSON.parse(payload)))
  }

  /**
   * Only when all this is answered may the next page load, else it might do so without its script. Answers what the
   * browser calls that.
   */
  async prepare(): Promise<string> {
    const { session, setup } = this
    const [{ identifier }] = await Promise.all([
      session.send('Page.addScriptToEvaluateOnNewDocument', { source: setup.script }),
      session.send('Page.enable'),
      session.send('Runtime.enable'),
      session.send('Runtime.addBinding', { name: 'postToHost' }),
      session.send('Fetch.enable', { patterns: [{ urlPattern: 'https://*.invalid/*' }] }),
      session.send('Runtime.runIfWaitingForDebugger'),
    ])
    return identifier
  }

  async #take([message, ...values]: [string, ...unknown[]]): Promise<void> {
    this.#taken++
    this.#progress.emit('taken')
    try {
      await this.setup.answer(message, values)
    } catch (error) {
      if (!this.session.hasEnded) console.error(error) // nobody waits for an answer
    }
  }

  async #serve({ requestId, request }: any): Promise<void> {
    const url = new URL(request.url)
    const { site } = this.setup
    const answered = request.method === 'POST' ? this.#answer(url, request) : site.routes.answer(url.pathname)
    const { status = 200, type, body, headers = {} } = fitting(await answered)
    const allHeaders: Record<string, string> = {
      'Content-Type': `${type}; charset=utf-8`,
      'Content-Security-Policy': site.policy,
      'Cache-Control': 'no-store',
      ...headers,
    }
    this.session.tell('Fetch.fulfillRequest', {
      requestId,
      responseCode: status,
      responseHeaders: Object.entries(allHeaders).map(([name, value]) => ({ name, value })),
      body: typeof body === 'string' ? Buffer.from(body) : body,
    })
  }

  async #answer({ pathname, search, searchParams }: URL, { postDataEntries = [] }: any): Promise<Answer> {
    const [, kind, name] = pathname.split('/')
    const parts: Buffer[] = postDataEntries.map(({ bytes }: any) => bytes)
    const content = parts.length === 1 ? parts[0] : Buffer.concat(parts) // a large file isn't there twice
    if (kind === 'files') return this.#files.answer(name, search.slice(1), content)
    try {
      await this.#takeAllBefore(Number(searchParams.get('after')))
      return json(await this.setup.answer(decodeURIComponent(name), JSON.parse(content.toString())))
    } catch (error) {
      return failure(error)
    }
  }

  /** Messages and calls travel on different roads, but the page expects them to be served in its order. */
  async #takeAllBefore(count: number): Promise<void> {
    if (count === 0) this.#taken = 0 // the page has loaded afresh
    while (this.#taken < count) await once(this.#progress, 'taken')
  }
}
