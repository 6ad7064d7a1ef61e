import { piecesOf } from '../core/files/pieces.js'
import type { ElementForm } from '../core/files/writer.js'
import { files } from '../platform/files.js'
import { host } from '../platform/host.js'
import { commitTyping, typedTexts } from '../platform/typing.js'
import { whenIdle } from '../utils/at-rest.js'

/** A change is copied after that many milliseconds, and with it those that follow meanwhile. */
const SOON = 5000
/** A project of more than five million characters is copied later: one second for each. */
const CHARACTERS_PER_MILLISECOND = 1000
/** That many milliseconds at a time nobody feels. */
const MOMENT = 8

let delay = SOON
let hasChanged = false
let isFollowing = false
/** How many copies this page has begun. */
let copies = 0
let latest: Copy | null = null

/** The project as it is at one moment. Its text is made in pieces, so that the user goes on working. */
class Copy {
  readonly number = ++copies
  /** Null once the text is whole: they hold as much as the project. */
  #pieces: Generator<string> | null
  #text = new Blob()
  #sent?: Promise<string | null>

  constructor(form: ElementForm) {
    this.#pieces = piecesOf(form)
  }

  /** Answers whether the text is whole. */
  work(milliseconds = Infinity): boolean {
    const end = performance.now() + milliseconds
    const texts: string[] = []
    while (this.#pieces && performance.now() < end) {
      const { done, value } = this.#pieces.next()
      if (done) this.#pieces = null
      else texts.push(value)
    }
    this.#text = new Blob([this.#text, ...texts])
    return !this.#pieces
  }

  /** Also for whoever can't wait until the text is whole. */
  send(): Promise<string | null> {
    if (this.#sent) return this.#sent
    this.work()
    delay = Math.max(SOON, this.#text.size / CHARACTERS_PER_MILLISECOND)
    this.#sent = files.keepCopy(this.#text, this.number)
    this.#text = new Blob()
    return this.#sent
  }
}

/** The host keeps a copy of unsaved work, for the case that the window ends without a farewell. */
export function backUpRegularly(): void {
  const forget = () => {
    latest = null
    host.send('forget-backup', copies)
  }
  app.repository.on('modified', followChanges)
  document.addEventListener('input', () => {
    if (!hasChanged && typedTexts().length > 0) void followChanges()
  })
  app.project.on('beforeProjectClose', (_filename, project) => {
    delay = SOON // the next one may be smaller
    if (project) forget()
  })
  app.project.on('projectSaved', forget)
  app.dialogs.beforeHolding = () => void backUp()
  host.on('back-up', () => {
    commitTyping()
    return backUp()
  })
}

async function followChanges(): Promise<void> {
  hasChanged = true
  if (isFollowing) return
  isFollowing = true
  while (hasChanged) {
    await new Promise<void>(resolve => setTimeout(() => whenIdle(resolve, 1000), delay))
    if (hasChanged) await backUp(MOMENT)
  }
  isFollowing = false
}

/** Copies what isn't copied yet, and what is still under way: at once, or for so many milliseconds at a time. */
export async function backUp(slice = Infinity): Promise<void> {
  try {
    if (hasChanged) latest = takeCopy()
    const copy = latest
    while (copy && !copy.work(slice)) {
      await new Promise<void>(resolve => whenIdle(resolve, 100))
      if (copy !== latest) return // a newer one holds more, or nothing is unsaved any more
    }
    const path = await copy?.send()
    if (path) console.log(`[AutoBackup] Temporal backup has done at ${path}`)
  } catch (error) {
    console.error('[AutoBackup] Failed to backup file: ', error)
    void followChanges() // a full disk, say: the next try may do better
  }
}

function takeCopy(): Copy | null {
  hasChanged = false
  const { project, repository, preferences } = app
  const texts = typedTexts()
  const isUnsaved = repository.isModified() || texts.length > 0
  if (!isUnsaved || !preferences.get('general.auto-backup', true)) return null
  const restore = texts.map(({ element, field, text }) => {
    const present = element && repository.get(element._id)
    if (!present || !(field in present)) return () => {}
    const before = present[field]
    present[field] = text
    return () => (present[field] = before)
  })
  try {
    return new Copy(repository.formOf(project.getProject()))
  } finally {
    for (const each of restore.reverse()) each() // two fields may show the same text
  }
}
