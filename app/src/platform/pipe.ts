import { type ChildProcess, spawn } from 'node:child_process'
import { EventEmitter } from 'node:events'
import type { Readable, Writable } from 'node:stream'
import { decode, encodeParts, lengthOf } from './cbor.js'

interface Question {
  resolve(answer: any): void
  reject(reason: Error): void
}

interface Message {
  id?: number
  method?: string
  params?: any
  result?: any
  error?: { message: string }
  sessionId?: string
}

/**
 * One conversation: with the browser itself, or with one page. Its events are those of the debugging protocol, and
 * `ended`.
 */
export class Session extends EventEmitter {
  readonly #pipe: Pipe
  readonly #questions = new Map<number, Question>()
  hasEnded = false

  constructor(
    pipe: Pipe,
    readonly id?: string,
  ) {
    super()
    this.#pipe = pipe
  }

  send(method: string, params: object = {}): Promise<any> {
    if (this.hasEnded) return Promise.reject(new Error('The page has closed.')) // the browser would not answer
    const id = this.#pipe.write({ method, params, sessionId: this.id })
    return new Promise((resolve, reject) => this.#questions.set(id, { resolve, reject }))
  }

  /** For messages whose answer nobody needs; the page may already be gone. */
  tell(method: string, params?: object): void {
    this.send(method, params).catch(() => {})
  }

  async evaluate(expression: string, options?: object): Promise<any> {
    const parameters = { expression, awaitPromise: true, returnByValue: true, ...options }
    const { result, exceptionDetails: fault } = await this.send('Runtime.evaluate', parameters)
    if (fault) throw new Error(fault.exception?.description ?? fault.exception?.value ?? fault.text)
    return result.value
  }

  /** Another page of the same browser. */
  other(id: string): Session {
    return this.#pipe.session(id)
  }

  get browser(): Session {
    return this.#pipe.browser
  }

  receive({ id, method, params, result, error }: Message): void {
    if (method) return void this.emit(method, params)
    const question = this.#questions.get(id!)
    this.#questions.delete(id!)
    if (error) question?.reject(new Error(error.message))
    else question?.resolve(result)
  }

  /** Nobody will answer any more. */
  end(reason: string): void {
    for (const { reject } of this.#questions.values()) reject(new Error(reason))
    this.#questions.clear()
    this.hasEnded = true
    this.emit('ended')
  }
}

const roomForHead = () => Buffer.alloc(lengthOf(Buffer.of()))

/**
 * A browser and the line to it: binary messages on the file descriptors 3 (to the browser) and 4 (from it). No network
 * port is open, and the browser ends when this process does.
 */
export class Pipe {
  readonly process: ChildProcess
  readonly browser = new Session(this)
  /** Settles when the browser's process is gone. */
  readonly ended: Promise<void>
  /** The last that the browser complained about. */
  complaints = ''
  readonly #sessions = new Map<string, Session>()
  #lastId = 0
  /** Room for the next message, or for its head, which tells how much it needs: joined at its end, it would be there twice. */
  #message = roomForHead()
  #arrived = 0

  constructor(program: string, flags: string[]) {
    // A group of its own: Ctrl+C in the terminal is the host's affair.
    this.process = spawn(program, ['--remote-debugging-pipe=cbor', ...flags], {
      stdio: ['ignore', 'ignore', 'pipe', 'pipe', 'pipe'],
      detached: process.platform !== 'win32',
    })
    this.#toBrowser.on('error', () => {}) // the browser is gone; everybody hears of it below
    this.process.stderr!.on('data', text => (this.complaints = `${this.complaints}${text}`.slice(-1000)))
    const fromBrowser = this.process.stdio[4] as Readable
    fromBrowser.on('data', chunk => this.#read(chunk))
    this.process.on('error', ({ message }) => (this.complaints = message)) // such as a program that isn't there
    this.ended = new Promise<void>(resolve => this.process.once('close', () => resolve())).then(() => {
      for (const session of [this.browser, ...this.#sessions.values()]) session.end('The browser has ended.')
    })
  }

  /** With all that it has started. */
  kill(): void {
    const { pid } = this.process
    if (process.platform === 'win32' || !pid) return void this.process.kill('SIGKILL')
    try {
      process.kill(-pid, 'SIGKILL')
    } catch {
      // it has just ended by itself
    }
  }

  session(id: string): Session {
    if (!this.#sessions.has(id)) this.#sessions.set(id, new Session(this, id))
    return this.#sessions.get(id)!
  }

  /** Answers the number of the message, which its answer will bear. */
  write(message: Message): number {
    const id = ++this.#lastId
    for (const part of encodeParts({ id, ...message })) this.#toBrowser.write(part)
    return id
  }

  get #toBrowser() {
    return this.process.stdio[3] as Writable
  }

  #read(chunk: Buffer): void {
    for (let bytes = chunk; bytes.length > 0; ) {
      const taken = bytes.copy(this.#message, this.#arrived)
      bytes = bytes.subarray(taken)
      this.#arrived += taken
      const message = this.#message
      if (this.#arrived < message.length) return
      const length = lengthOf(message)
      if (length > message.length) {
        this.#message = Buffer.allocUnsafe(length)
        message.copy(this.#message)
      } else {
        this.#message = roomForHead()
        this.#arrived = 0
        queueMicrotask(() => this.#receive(decode(message))) // a fault there leaves the next messages whole
      }
    }
  }

  #receive(message: Message): void {
    const { sessionId, method, params } = message
    const session = sessionId ? this.session(sessionId) : this.browser
    session.receive(message)
    if (method !== 'Target.detachedFromTarget') return
    this.#sessions.get(params.sessionId)?.end('The page has closed.')
    this.#sessions.delete(params.sessionId)
  }
}
