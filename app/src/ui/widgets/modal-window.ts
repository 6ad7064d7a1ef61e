import { make } from '../dom.js'

let count = 0

/**
 * Shows an element as a modal window in the middle of the page, at once. The user can ask to close it by the cross
 * in its title bar; closing is the caller's business. Answers the function that takes it away.
 */
export function showModalWindow(content: HTMLElement, title: string, closeAsked: () => void): () => void {
  const cross = make('button', 'modal-close')
  cross.ariaLabel = 'Close'
  cross.addEventListener('click', closeAsked)
  const heading = make('h1', 'modal-title', title)
  heading.id = `modal-title-${++count}`
  const dialog = make('dialog', 'modal-window', make('header', 'modal-header', heading, cross), content)
  dialog.setAttribute('closedby', 'none') // keys are the caller's business too
  dialog.setAttribute('aria-labelledby', heading.id)
  document.body.append(dialog)
  dialog.showModal()
  return () => {
    dialog.close() // gives the focus back to where it was
    dialog.remove()
  }
}
