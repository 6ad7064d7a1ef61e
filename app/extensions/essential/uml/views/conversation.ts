import type { Diagram, View } from 'tessaly/core/core.js'
import { greatest } from 'tessaly/core/extremes.js'
import { ACTIVATION_MINHEIGHT } from './constants.js'
import { opensBar, type UMLSeqMessageView } from './sequence.js'

interface Utterance {
  view: UMLSeqMessageView
  level: number
  /** How far down its arrow, texts and bar reach. */
  reach: number
}

/** The time that a lifeline spends on a call. */
export interface Bar {
  view: UMLSeqMessageView['activation']
  top: number
  bottom: number
  left: number
}

const NESTED_BAR_OFFSET = 7
const NESTED_BAR_GAP = 3

/** What the messages of a sequence diagram say about its lifelines. One walk finds it out before each pass. */
export class Conversation {
  /** In the order in which they are read: downwards, and from left to right. */
  readonly #said: Utterance[]
  readonly #atLine = new Map<View | null, Utterance[]>()
  readonly #bars = new Map<View, Bar[]>()

  constructor(messages: UMLSeqMessageView[]) {
    this.#said = messages.map(view => ({
      view,
      level: view.getLevel(),
      reach: view.getLowest(),
    }))
    this.#said.sort((a, b) => a.level - b.level || leftOf(a) - leftOf(b) || endOf(a) - endOf(b))
    for (const each of this.#said) {
      for (const end of new Set([each.view.tail, each.view.head])) {
        const there = this.#atLine.get(end)
        if (there) there.push(each)
        else this.#atLine.set(end, [each])
      }
    }
  }

  /** Whether nothing has moved since on which other views depend. */
  isStill(): boolean {
    return this.#said.every(
      ({ view, level, reach }) => view.getLevel() === level && view.getLowest() === reach,
    )
  }

  /** How far down a line is used. */
  reachAt(line: View): number {
    return Math.max(0, greatest((this.#atLine.get(line) ?? []).map(({ reach }) => reach)))
  }

  /** The message that creates the owner of a line; none when that would have to be there already, to send it. */
  creatorOf(line: View): UMLSeqMessageView | undefined {
    const creator = this.#creationAt(line)
    const senders = new Set<View | null>()
    for (let each = creator; each && !senders.has(each.tail); each = this.#creationAt(each.tail))
      senders.add(each.tail)
    return senders.has(line) ? undefined : creator
  }

  #creationAt(line: View | null): UMLSeqMessageView | undefined {
    const isCreation = ({ view }: Utterance) =>
      view.head === line && view.model?.messageSort === 'createMessage'
    return this.#atLine.get(line)?.find(isCreation)?.view
  }

  /** The front-most bar of a line at a height. */
  barAt(line: View, y: number): Bar | undefined {
    return this.#barsOf(line).findLast(({ top, bottom }) => top <= y && y < bottom)
  }

  barOf({ head, activation }: UMLSeqMessageView): Bar | undefined {
    return this.#barsOf(head!).find(({ view }) => view === activation)
  }

  /** From the top down. Of those that begin at one height, the first message's lies in front. */
  #barsOf(line: View): Bar[] {
    let bars = this.#bars.get(line)
    if (!bars) this.#bars.set(line, (bars = this.#layBars(line as View & { left: number })))
    return bars
  }

  /** Each bar encloses those that begin while it lasts. */
  #layBars(line: View & { left: number }): Bar[] {
    const calls = (this.#atLine.get(line) ?? []).filter(({ view }) => view.head === line && opensBar(view))
    const bars = calls.toReversed().map(({ view }): Bar => {
      const top = view.getArrival()
      const height = Math.max(view.activation.height, ACTIVATION_MINHEIGHT + NESTED_BAR_GAP)
      return { view: view.activation, top, bottom: top + height, left: 0 }
    })
    bars.sort((a, b) => a.top - b.top)
    for (let i = bars.length - 1; i >= 0; i--) {
      const bar = bars[i]
      for (let j = i + 1; j < bars.length && bars[j].top < bar.bottom; j++) {
        if (bars[j].top > bar.top) bar.bottom = Math.max(bar.bottom, bars[j].bottom + NESTED_BAR_GAP)
      }
    }
    for (const [i, bar] of bars.entries()) {
      const outer = bars.findLast(({ top, bottom }, at) => at < i && top < bar.top && bar.top < bottom)
      bar.left = (outer?.left ?? line.left - 2 * NESTED_BAR_OFFSET) + NESTED_BAR_OFFSET
    }
    return bars
  }

  /**
   * Brings the diagram's message views and the messages of each interaction into this order. Messages that aren't shown
   * here come last. These orders follow from the picture, so they are no edit of their own: messages that pass each other
   * change places, and a new one comes right before the next, so that undo leads back.
   */
  putInOrder({ ownedViews }: Diagram, isNew: (message: View) => boolean): void {
    const views = this.#said.map(({ view }) => view)
    for (let i = views.length - 2; i >= 0; i--) {
      if (!isNew(views[i])) continue
      const [place, next] = [ownedViews.indexOf(views[i]), ownedViews.indexOf(views[i + 1])]
      if (place > next) ownedViews.splice(next, 0, ...ownedViews.splice(place, 1))
    }
    const places = new Set<View>(views)
    let next = 0
    for (let i = 0; i < ownedViews.length; i++) if (places.has(ownedViews[i])) ownedViews[i] = views[next++]
    const shown = new Set(views.flatMap(({ model }) => model ?? []))
    const interactions = new Set([...shown].map(message => message._parent as any))
    for (const interaction of interactions) {
      const messages = interaction?.messages
      if (!messages) continue
      const here = [...shown].filter(message => message._parent === interaction)
      const elsewhere = messages.filter((message: any) => !shown.has(message))
      for (const [i, message] of [...here, ...elsewhere].entries()) messages[i] = message
    }
  }
}

const leftOf = ({ view }: Utterance) => view.points.points[0]?.x ?? 0
const endOf = ({ view }: Utterance) => view.points.points.at(-1)?.x ?? 0
