// How a message looks on sequence, communication and timing diagrams.
import { type Diagram, EdgeView, type View } from 'tessaly/core/core.js'
import { bindModel, showText } from 'tessaly/notation/parts.js'
import type { UMLMessage } from '../model/index.js'

export interface MessageLook {
  isDotted?: boolean
  isOpen?: boolean
  /** The receiver works as long as it takes. */
  isCall?: boolean
  /** Stands in the place of the stereotype. */
  keyword?: string
}

const looks: Record<string, MessageLook> = {
  synchCall: { isCall: true },
  asynchCall: { isCall: true, isOpen: true },
  asynchSignal: { isOpen: true },
  createMessage: { isDotted: true, isOpen: true, keyword: '«create»' },
  deleteMessage: { isCall: true, keyword: '«destroy»' },
  reply: { isDotted: true, isOpen: true },
}

export const lookOf = ({ messageSort }: UMLMessage): MessageLook => looks[messageSort] ?? looks.synchCall

export function showSort(view: EdgeView, { isDotted, isOpen }: MessageLook): void {
  view.lineMode = isDotted ? EdgeView.LM_DOT : EdgeView.LM_SOLID
  view.headEndStyle = isOpen ? EdgeView.ES_STICK_ARROW : EdgeView.ES_SOLID_ARROW
}

type Label = View & { text: string }

interface MessageView extends View {
  nameLabel: Label
  stereotypeLabel: Label
  propertyLabel: Label
  showType?: boolean
  showProperty: boolean
}

/** Writes the texts beside the arrow. The diagram says what the name is to tell, and its place among the others. */
export function showMessageTexts(view: MessageView, message: UMLMessage, diagram: Diagram | null): void {
  const { nameLabel, stereotypeLabel, propertyLabel, showType, showProperty } = view
  const { showSequenceNumber, sequenceNumbering, showSignature } = (diagram ?? {}) as any
  showText(nameLabel, message.getString({ showSequenceNumber, sequenceNumbering, showSignature, showType }))
  showText(stereotypeLabel, lookOf(message).keyword ?? message.getStereotypeString())
  showText(propertyLabel, message.getPropertyString(), showProperty)
  for (const label of [nameLabel, stereotypeLabel, propertyLabel]) bindModel(label, message)
}
