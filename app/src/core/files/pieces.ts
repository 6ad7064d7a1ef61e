import type { ElementForm } from './writer.js'

/** Most of a project stands in these lists. */
const LISTS = ['ownedElements', 'ownedViews']

/** The text of an element's written form, package by package and view by view: each piece takes but a moment. */
export function* piecesOf(form: ElementForm): Generator<string> {
  if (!LISTS.some(name => form[name]?.length > 0)) return yield JSON.stringify(form)
  let sign = '{'
  for (const [name, value] of Object.entries(form)) {
    if (value === undefined) continue
    yield `${sign}${JSON.stringify(name)}:`
    if (LISTS.includes(name)) yield* piecesOfList(value)
    else yield JSON.stringify(value)
    sign = ','
  }
  yield '}'
}

function* piecesOfList(forms: ElementForm[]): Generator<string> {
  let sign = '['
  for (const form of forms) {
    yield sign
    yield* piecesOf(form)
    sign = ','
  }
  yield forms.length > 0 ? ']' : '[]'
}
