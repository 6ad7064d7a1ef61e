/** What Tab stops at, also inside the colour picker, which is an element with parts of its own. */
export function controlsIn(root: ParentNode): HTMLElement[] {
  return [...root.querySelectorAll<HTMLElement>('*')].flatMap(each => {
    if (each.shadowRoot) return controlsIn(each.shadowRoot)
    const isControl = each.matches('input, textarea, select, button, a, [tabindex]') && each.tabIndex >= 0
    return isControl && each.checkVisibility() && !isPassedOver(each) ? [each] : []
  })
}

/** Of a group of radio buttons, only the one that is on has a place in the order. */
function isPassedOver(control: HTMLElement): boolean {
  if (control.matches(':disabled')) return true
  if (!(control instanceof HTMLInputElement) || control.type !== 'radio' || control.checked) return false
  const group = (control.closest('.dialog') ?? document).querySelectorAll<HTMLInputElement>(
    'input[type="radio"]:checked',
  )
  return [...group].some(other => other.name === control.name)
}
