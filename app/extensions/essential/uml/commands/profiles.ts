import { files } from 'tessaly/platform/files.js'
import { UMLProfile } from '../elements.js'

/** The file of the UML standard profile, for whoever needs its stereotypes. */
export const standardProfile = files.pathOf(
  new URL('../profiles/UMLStandardProfile.mfj', import.meta.url).href,
)!

/** Adds the profile of a fragment file to the project. Answers it, or false when one of that name is there already. */
export function applyProfile(path: string, name?: string): any {
  const project = app.project.getProject()
  const known = name && project.ownedElements.find((each: any) => each.name === name)
  if (known instanceof UMLProfile) {
    app.toast.info(`${name} already exists`)
    return false
  }
  return app.project.importFromFile(project, path)
}

export function applyStandardProfile(): void {
  const name = 'UMLStandardProfile'
  if (applyProfile(standardProfile, name))
    app.toast.info(`${name} is successfully applied. Look at under Project.`)
}
