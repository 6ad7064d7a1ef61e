import { textOf } from 'tessaly/core/error-text.js'
import { Tally } from 'tessaly/core/files/tally.js'
import { isA } from 'tessaly/core/globals.js'
import type { OperationBuilder } from 'tessaly/core/project/operation-builder.js'
import { join } from 'tessaly/platform/files.js'
import { type OldElement, parseOldFile } from './old-file.js'
import { readOldText } from './old-text.js'
import { clear, getIdMap, objectReaders, postprocess, readObj } from './reader.js'
import './uml-readers.js'

const PROFILE = 'extensions/essential/uml/profiles/UMLStandardProfile.mfj'

/** What the last file held and the project doesn't: types of the file, and names of classes, with their numbers. */
let leftOut = new Tally()
export const getLeftOut = (): ReadonlyMap<string, number> => leftOut

/** Opens an older file as a project that has no file yet. A failure is logged and told; then the answer is null. */
export function loadFile(path: string, tell: (problem: string) => void = () => {}): any {
  try {
    clear()
    const objects = new Map<string, string>()
    const { body, profiles } = parseOldFile(readOldText(path), each => {
      if (!isMerged(each)) objects.set(each.guid, each.type)
      return objectReaders.get(each.type)?.(each)
    })
    const form = body && readObj(body, 'DocumentElement')
    if (form?._type !== 'Project') throw new Error('There is no project in it.')
    form._parent = null
    postprocess()
    const project = app.project.loadFromJson(form)
    leftOut = missing(objects)
    if (profiles.includes('UMLStandard')) {
      app.project.importFromFile(project, join(app.getAppPath(), PROFILE))
      linkStereotypes(project)
    }
    return project
  } catch (error) {
    console.error(`[Error] Failed to load the file: ${path} - ${textOf(error)}`)
    tell(textOf(error))
    return null
  } finally {
    getIdMap().clear() // as large as the project
  }
}

/** Parts of views are made anew where they are missing, and these objects say something about their owner only. */
const isMerged = ({ name, type }: OldElement) =>
  type.endsWith('View') ? !/^(Owned|Contained)Views\[/.test(name) : name === 'Top' || name === 'Action'

function missing(objects: Map<string, string>): Tally {
  const tally = new Tally()
  for (const [identifier, type] of objects) if (!app.repository.get(identifier)) tally.add(type)
  return tally
}

/** Older files only name stereotypes. Those of the project itself come first, then the one that came first. */
function linkStereotypes(project: any): void {
  const { repository } = app
  const isStereotype = (each: unknown) => isA(each, 'UMLStereotype')
  const stereotypes = new Map<string, any>()
  for (const each of [...project.getChildren().filter(isStereotype), ...repository.findAll(isStereotype)]) {
    if (!stereotypes.has(each.name)) stereotypes.set(each.name, each)
  }
  const record = (builder: OperationBuilder) => {
    for (const identifier of getIdMap().keys()) {
      const element = repository.get(identifier)
      const stereotype = stereotypes.get(element?.stereotype)
      // Ends of relationships keep the text: they can't refer to anything.
      if (stereotype && !isA(element, 'RelationshipEnd'))
        builder.fieldAssign(element, 'stereotype', stereotype)
    }
  }
  repository.perform('', record, true)
}
