/** What a view wants to see in the text of an element; views pass themselves. */
export interface DisplayOptions {
  showVisibility?: boolean
  stereotypeDisplay?: string
  showType?: boolean
  showMultiplicity?: boolean
  showProperty?: boolean
  showOperationSignature?: boolean
  showSequenceNumber?: boolean
  sequenceNumbering?: string
  showSignature?: boolean
}

type Part = string | false | null | undefined

/** Whether a text or list is there and not empty. */
export function hasValue(value: { length: number } | null | undefined): boolean {
  return !!value && value.length > 0
}

/** The name in a field that holds either a free text or an element. */
export function getVarName(value: unknown): string | null {
  if (typeof value === 'string') return value || null
  return (value as { name?: string } | null | undefined)?.name || null
}

export function concat(...parts: Part[]): string {
  let text = ''
  for (const part of parts) if (part) text += part
  return text
}

/** The text between its marks; nothing for an empty text. */
export function enclose(before: string, text: Part, after = ''): string {
  return text ? before + text + after : ''
}

const LABELLED = new Set<string | undefined>(['label', 'decoration-label', 'icon-label'])

/** Whether the stereotype belongs to the text, and not to an icon or to nothing. */
export function showsStereotype(options?: DisplayOptions): boolean {
  return LABELLED.has(options?.stereotypeDisplay)
}

interface Tagged {
  getTagStringArray(): string[]
}

interface Valued extends Tagged {
  isID?: boolean
  isReadOnly: boolean
  isOrdered: boolean
  isUnique: boolean
}

/** `{id, readOnly}`: what restricts the values of an attribute or of an association's end. */
export function listValueProperties(element: Valued): string {
  const { isID, isReadOnly, isOrdered, isUnique } = element
  return listProperties(element, { id: isID, readOnly: isReadOnly, ordered: isOrdered, unique: isUnique })
}

/** `{query, weight=3}`: the keywords that are on, then the element's tags that repeat none of them. */
export function listProperties(element: Tagged, keywords: Record<string, boolean | undefined>): string {
  const shown: string[] = []
  for (const keyword in keywords) if (keywords[keyword]) shown.push(keyword)
  for (const tag of element.getTagStringArray()) if (!shown.includes(tag)) shown.push(tag)
  return shown.length > 0 ? `{${shown.join(', ')}}` : ''
}

export function namesOf(elements: { name: string }[]): string {
  return elements.map(each => each.name).join(', ')
}
