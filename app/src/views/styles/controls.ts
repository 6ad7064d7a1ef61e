/*
 * Makes the controls of a style panel, each as an element with an optional show function. Data
 * goes two ways: show asks `merged` for the control's field and sets the input, and a user's
 * action calls `changed` with the field and the new value. Setting an input from code fires no
 * change event, so showing a value never reports it back as a change. Command buttons stand apart:
 * they run an application command and have nothing to show.
 */
import { make } from '../../ui/dom.js'
import { type Choice, fillDropdown } from '../../ui/widgets/choices.js'
import type { MergedValue } from '../merged-value.js'
import { showTaken, showText } from '../text-field.js'

/**
 * The caller places the element and calls show again whenever the values or the selection change;
 * a control does not watch the views itself.
 */
export interface Control {
  element: HTMLElement
  /** Shows what the selected views have in common in a field. */
  show?(merged: (field: string) => MergedValue): void
}

type Changed = (field: string, value: unknown) => void

/** The value, or the field of a toggle button, its title and its icon. */
export type Option<Value> = [value: Value, title: string, icon: string]

/** `read` answers the text that counts, or null when it changes nothing. */
export function makeTextControl(
  [field, title, className]: Option<string>,
  read: (text: string) => string | null,
  changed: Changed,
): Control {
  const input = make('input')
  const element = make('span', className, input)
  input.ariaLabel = input.title = title
  input.addEventListener('change', () => {
    // For a null neither `changed` nor showTaken runs. Otherwise `changed` comes first, so that
    // the owner can show the new value before showTaken resets the field to it.
    const value = read(input.value)
    if (value === null) return
    changed(field, value)
    showTaken(input)
  })
  return {
    element,
    show(merged) {
      const { value } = merged(field)
      // A null leaves the field empty with the placeholder, while 0 would show as "0".
      showText(input, value === null ? null : String(value))
      if (document.activeElement !== input) input.value = input.defaultValue // "abc" was no size
    },
  }
}

/** A box in the colour that it stands for. */
export function makeColorControl([field, title, icon]: Option<string>, changed: Changed): Control {
  const box = make('button', 'color-button')
  // The colour last painted, which the dialog starts from; empty when the views have none in
  // common.
  let color = ''
  const paint = (value: string) => {
    color = value
    box.style.setProperty('--color', value || '#ffffff00')
  }
  box.title = title
  box.addEventListener('click', async () => {
    const { buttonId, returnValue } = await app.dialogs.showColorDialog(color)
    // Any button but ok, or an empty answer, leaves both the box and the views alone.
    if (buttonId !== 'ok' || !returnValue) return
    paint(returnValue)
    changed(field, color)
  })
  return {
    element: make('span', 'style-color', iconOf(icon), box),
    // A missing common value becomes the empty string, which paint turns into a fully transparent
    // box.
    show: merged => paint(merged(field).value ?? ''),
  }
}

/** Joined buttons of which one is on, or none. */
export function makeRadios(field: string, options: Option<number>[], changed: Changed): Control {
  const buttons = options.map(([value, title, icon]) => {
    const input = make('input')
    input.type = 'radio'
    // The shared name makes the browser switch off the other buttons of the group, so each field
    // needs a group of its own.
    input.name = `style-${field}`
    input.addEventListener('change', () => changed(field, value))
    return { value, input, label: labelFor(input, title, icon) }
  })
  return {
    element: make('div', 'segments', ...buttons.map(({ label }) => label)),
    show(merged) {
      // Without a common value no option matches, and every button goes off. The comparison is
      // strict: a stored "1" would not light the button for 1.
      const shown = merged(field).value
      for (const { value, input } of buttons) input.checked = value === shown
    },
  }
}

/** Joined buttons that are each on or off. */
export function makeToggles(options: Option<string>[], changed: Changed): Control {
  const buttons = options.map(([field, title, icon]) => {
    const input = make('input')
    input.type = 'checkbox'
    input.addEventListener('change', () => changed(field, input.checked))
    return { field, input, label: labelFor(input, title, icon) }
  })
  return {
    element: makeToolbar(
      'segments',
      buttons.map(({ label }) => label),
    ),
    show(merged) {
      for (const { field, input } of buttons) {
        // For a mixed field without a common value the box is unchecked and indeterminate; a click
        // then checks it and sends true for the field.
        const { value, isMixed } = merged(field)
        input.checked = value === true
        input.indeterminate = isMixed
      }
    },
  }
}

export function makeDropdown(field: string, title: string, choices: Choice[], changed: Changed): Control {
  const element = make('select')
  element.title = title
  fillDropdown(element, choices)
  element.addEventListener('change', () => changed(field, element.value))
  return {
    element,
    show(merged) {
      const { value } = merged(field)
      // The position in `choices` has to match that in the list: "label" is second in the
      // stereotype choices and gives 1. An unknown or missing value gives -1, which selects
      // nothing.
      element.selectedIndex = choices.findIndex(choice => choice.value === value)
    },
  }
}

/** Buttons that run a command each. */
export function makeCommands(options: Option<string>[]): Control {
  const buttons = options.map(([command, title, icon]) => {
    const button = make('button', 'icon-button', iconOf(icon))
    button.title = title
    button.addEventListener('click', () => void app.commands.execute(command))
    return button
  })
  return { element: makeToolbar('style-commands', buttons) }
}

/** One stop of the Tab key; the arrow keys lead from button to button. */
function makeToolbar(className: string, buttons: HTMLElement[]): HTMLElement {
  const toolbar = make('div', className, ...buttons)
  toolbar.role = 'toolbar'
  // Makes the arrow keys work in browsers that know the focusgroup attribute.
  toolbar.setAttribute('focusgroup', 'toolbar')
  return toolbar
}

const iconOf = (name: string) => make('i', `tessaly-icon icon-tool-${name}`)

/**
 * The input lies inside the label, so a click on the icon works it. The icon has no text, so the
 * title also serves as the input's accessible name.
 */
function labelFor(input: HTMLInputElement, title: string, icon: string): HTMLLabelElement {
  const label = make('label', '', input, iconOf(icon))
  input.ariaLabel = label.title = title
  return label
}
