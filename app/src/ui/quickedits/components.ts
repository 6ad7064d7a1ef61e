/*
 * Builds the page elements for the components of a quick edit and connects them to their popup.
 * The component's type selects a renderer, which returns the element together with its text field
 * and its way of showing a value, where it has them. Values come in through show, and what the
 * user does goes back through the popup's applyTexts and run. A text is waiting to be applied
 * while the field's value differs from its default value, so both must be set together.
 */
import { tellTyped } from '../../platform/typing.js'
import { make, pageId, type TextField } from '../dom.js'
import { isEditKey } from '../key-descriptors.js'
import { addChoices } from '../widgets/choices.js'
import type { Component } from './definitions.js'
import type { Popup } from './popup.js'

/** A component on the page. */
export interface Part {
  element: HTMLElement
  /** Its text, where the user may type one; the default value is what was applied last. */
  field?: TextField
  show?(value: any): void
}

interface ComponentType {
  /** The room that it takes in a row at the side of the view. */
  width: number
  render(component: Component, popup: Popup): Part
}

const types: Record<string, ComponentType> = {
  input: { width: 60, render: (component, popup) => renderText(make('input'), component, popup) },
  textarea: { width: 60, render: renderTextArea },
  combo: { width: 60, render: renderCombo },
  dropdown: { width: 25, render: renderDropdown },
  button: { width: 25, render: renderButton },
}

/**
 * An unknown or absent type gives undefined, and the popup then leaves the component out.
 */
export function renderComponent(component: Component, popup: Popup): Part | undefined {
  return types[component.type!]?.render(component, popup)
}

/**
 * A width of its own counts only for a dropdown or a combo: a button with width 40 still takes 25,
 * a combo without one takes 60.
 */
export function getComponentWidth({ type, width }: Component): number {
  const hasOwnWidth = type === 'dropdown' || type === 'combo'
  return (hasOwnWidth && width) || (types[type!]?.width ?? 0)
}

function renderText(field: TextField, component: Component, popup: Popup): Part {
  // The copy stays off the page and cleans a value as the field would, so that the two can be
  // compared without touching what is being typed.
  const probe = field.cloneNode() as TextField
  const show = (value: unknown) => {
    probe.value = String(value ?? '')
    const text = probe.value // without the line breaks that the field can't hold
    // Writing the same text again would select it under the user's caret.
    if (text === field.value && text === field.defaultValue) return
    field.value = field.defaultValue = text
    if (field.matches(':focus')) field.select() // ready to be typed over
  }
  // Whoever comes back from another window goes on typing.
  let isAway = false
  // When the whole window loses the focus, the field is still the active element; when the focus
  // moves within the page, it is not.
  field.addEventListener('blur', () => (isAway = document.activeElement === field))
  field.addEventListener('focus', () => isAway || field.select())
  field.addEventListener('change', () => popup.applyTexts())
  return { element: describe(field, component), field, show }
}

function renderTextArea(component: Component, popup: Popup): Part {
  const field = make('textarea')
  const { property = '' } = component
  tellTyped(field, () => [{ element: popup.ownerOf(component), field: property, text: field.value }])
  return renderText(field, component, popup)
}

function renderCombo(component: Component, popup: Popup): Part {
  const field = make('input')
  const part = renderText(field, component, popup)
  make('div', '', field) // it takes its place among others
  addChoices(field, component.items as any)
  const element = field.parentElement!
  element.id = `${field.id}-container`
  // The popup places the wrapper but still reads and fills the input. Being nested, the input is
  // not what the popup focuses when it comes up.
  return { ...part, element }
}

function renderButton(component: Component, popup: Popup): Part {
  const button = make('button', 'icon-button', make('i', `tessaly-icon ${component.icon ?? ''}`))
  button.addEventListener('click', () => popup.run(component))
  return { element: describe(button, component) }
}

function renderDropdown(component: Component, popup: Popup): Part {
  const { items = [] } = component
  const icon = make('i')
  const button = describe(make('button', 'icon-button', icon), component)
  const list = make('div', 'quick-edit-list')
  list.id = `${button.id}-dropdown`
  list.style.width = `${component['dropdown-width']}px`
  list.popover = 'auto'
  button.popoverTargetElement = list
  const show = (value: unknown) => {
    // A value that no item has leaves the icon as it was.
    const item = items.find(each => each.value === value)
    if (item) icon.className = iconOf(item)
  }
  for (const item of items) {
    const choice = make('button', '', make('i', iconOf(item)), item.text)
    choice.addEventListener('click', () => {
      list.hidePopover()
      show(item.value)
      popup.run(component, { value: chosenValue(item.value) })
    })
    list.append(choice)
  }
  return { element: make('div', '', button, list), show }
}

const iconOf = ({ icon = '' }: { icon?: string }) => `tessaly-icon ${icon}`

/** Commands get texts and truth values. */
function chosenValue(value: unknown): string | boolean {
  const text = String(value)
  // The text "false" gives false, and any other text stays itself: 3 becomes "3", and an empty
  // text stays empty.
  return text === 'true' || (text !== 'false' && text)
}

/** Names an element for style sheets, for people and for those who can't see it. */
function describe<E extends HTMLElement>(element: E, component: Component): E {
  const { type, hint = '', key } = component
  element.id = pageId('quick-edit', component.id)
  element.classList.add(`quick-edit-${type}`, 'quick-edit-hint')
  element.ariaLabel = hint
  const { keymaps } = app
  // The title names a key only for a button, and not an editing key, which the popup leaves to its
  // texts.
  const works = type === 'button' && key && !isEditKey(keymaps.normalizeKeyDescriptor(key))
  element.title = works ? `${hint} (${keymaps.formatKeyDescriptor(key)})` : hint
  return element
}
