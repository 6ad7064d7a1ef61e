import { make } from '../../ui/dom.js'

/** Shows a value that is chosen elsewhere, and leads there. */
export function makeValueButton(choose: () => void): HTMLButtonElement {
  const button = make('button', 'property-value')
  button.addEventListener('click', choose)
  return button
}

/** Out of the way of the Tab key, which reaches the value beside it. */
export function makeIconButton(icon: string, title: string, act: () => void): HTMLButtonElement {
  const button = make('button', 'icon-button', make('i', `tessaly-icon icon-tool-${icon}`))
  button.title = title
  button.tabIndex = -1
  button.addEventListener('click', act)
  return button
}
