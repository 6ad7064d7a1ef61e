import { element } from './page.js'

interface Question {
  type?: string
  title?: string
  message?: string
  buttons?: string[]
  /** Adds a text field. */
  value?: string
}

/** How long keys have to rest before they count as an answer. */
const REST = 500

/** A message box. The first button is pressed by Enter; Escape means "Cancel", "No" or "Wait", else the last one. */
export function ask({ type = 'none', title = '', message = '', buttons = ['OK'], value }: Question) {
  const cancel = [/^cancel$/i, /^no$/i, /^wait$/i]
    .map(name => buttons.findIndex(each => name.test(each)))
    .find(at => at >= 0)
  const field = element('input', {
    ...{ value: value ?? '', hidden: value === undefined, spellcheck: false },
    ariaLabel: message || title,
  })
  const choices = buttons.map((label, number) => element('button', { value: String(number) }, label))
  const form = element(
    'form',
    { method: 'dialog' }, // every button closes the box
    element('h1', { hidden: !title }, title),
    element('p', { hidden: !message }, message),
    field,
    element('div', {}, ...choices),
  )
  const box = element(
    'dialog',
    { className: type, ariaLabel: title || message, ariaDescription: message },
    form,
  )
  box.onmousedown = event => {
    if (event.target !== field) event.preventDefault() // a click beside the buttons leaves them the keys
  }
  document.body.append(box)
  box.showModal()
  const [first] = choices
  if (value === undefined) {
    first.focus()
    ignoreTyping(box)
  } else selectName(field)
  return new Promise<{ button: number; value: string }>(resolve => {
    box.onclose = () => {
      box.remove()
      const button = box.returnValue === '' ? (cancel ?? buttons.length - 1) : Number(box.returnValue)
      resolve({ button, value: field.value })
    }
  })
}

/** Whoever is typing when the box comes up hasn't seen it yet. Who goes from button to button has. */
function ignoreTyping(box: HTMLElement): void {
  let last = performance.now()
  box.addEventListener('keydown', event => {
    const { key, timeStamp } = event
    if (timeStamp - last < REST) event.preventDefault()
    else if (key === 'Tab' || key === 'Shift') return
    last = timeStamp
  })
}

/** As Escape does, again and again. */
export function cancelBoxes(): void {
  for (const box of document.querySelectorAll('dialog')) box.close()
}

/** What is typed replaces the file's name; its folder and ending stay. */
function selectName(field: HTMLInputElement): void {
  const name = /[^\\/]*$/.exec(field.value)![0]
  const start = field.value.length - name.length
  field.setSelectionRange(start, start + name.replace(/(?<=.)\.[^.]*$/, '').length)
}
