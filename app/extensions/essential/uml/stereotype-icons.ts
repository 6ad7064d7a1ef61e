import type { UMLStereotype } from './elements.js'

const ID = 'uml-stereotype-small-icons'

/** Gives the elements of stereotypes the stereotypes' own small icons, in the explorer and wherever icons are shown. */
export function loadStereotypeIcons(): void {
  const rules = app.repository
    .getInstancesOf('UMLStereotype')
    .filter(({ icon }: UMLStereotype) => icon?.smallIcon?.trim())
    .map(ruleFor)
  document.getElementById(ID)?.remove()
  if (rules.length === 0) return
  const style = document.createElement('style')
  style.id = ID
  style.textContent = rules.join('\n')
  document.head.append(style)
}

/** The picture comes from a file, so it is encoded: nothing in it can end the address. */
function ruleFor(stereotype: UMLStereotype): string {
  const classes = stereotype.getIconClass().split(' ').map(CSS.escape).join('.')
  const picture = encodeURIComponent(stereotype.icon!.smallIcon.trim().replace(/\p{Surrogate}/gu, '\ufffd'))
  return `.${classes} {
    background: url("data:image/svg+xml,${picture}") 0 0 no-repeat content-box !important;
    width: 16px;
    height: 16px;
  }`
}
