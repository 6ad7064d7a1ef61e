/*
 * Asks the user what to look for, and searches the model elements for it by name and, if wished,
 * by documentation.
 */
import { Model } from 'tessaly/core/core.js'
import { find } from 'tessaly/ui/dom.js'
import { renderFragment } from 'tessaly/ui/fragments.js'

/** What the user looks for. */
export interface Query {
  keyword: string
  caseSensitive: boolean
  inDocumentation: boolean
}

/** Null when the user thinks better of it. */
export async function askForQuery(): Promise<Query | null> {
  const dialog = app.dialogs.showModalDialogUsingTemplate<Query>(
    renderFragment('find-dialog'),
    true,
    (element, result) => {
      // The inputs in the template must carry the names of the fields of `Query`.
      const field = (name: keyof Query) => find<HTMLInputElement>(element, `[name="${name}"]`)
      result.returnValue = {
        keyword: field('keyword').value,
        caseSensitive: field('caseSensitive').checked,
        inDocumentation: field('inDocumentation').checked,
      }
    },
  )
  find(dialog.getElement(), '[name="keyword"]').focus()
  const { buttonId, returnValue } = await dialog
  return buttonId === 'ok' ? returnValue! : null
}

/** Spaces around the keyword count, but they alone find nothing. */
export function findElements({ keyword, caseSensitive, inDocumentation }: Query): Model[] {
  if (!keyword.trim()) return []
  const fold = (text: string) => (caseSensitive ? text : text.toLowerCase())
  // The keyword is folded once, each text when it is compared: without case sensitivity "Ord"
  // becomes "ord" and is found in "Border".
  const wanted = fold(keyword)
  // Elements need not have a name or documentation; anything but a string simply doesn't match.
  const holds = (text: unknown) => typeof text === 'string' && fold(text).includes(wanted)
  const matches = ({ name, documentation }: any) => holds(name) || (inDocumentation && holds(documentation))
  return app.repository.findAll(element => element instanceof Model && matches(element))
}
