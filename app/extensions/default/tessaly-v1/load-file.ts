import { textOf } from 'tessaly/core/error-text.js'
import { isA } from 'tessaly/core/globals.js'
import type { OperationBuilder } from 'tessaly/core/operation-builder.js'
import { files, join } from 'tessaly/platform/files.js'
import { parseOldFile } from './old-file.js'
import { clear, getIdMap, getLeftOut, objectReaders, postprocess, readObj } from './reader.js'
import './uml-readers.js'

const PROFILE = 'extensions/essential/uml/profiles/UMLStandardProfile.mfj'

/** Opens an older file as a project that has no file yet. A failure is logged; then the answer is null. */
export function loadFile(path: string): any {
  try {
    clear()
    const { body, profiles } = parseOldFile(files.readText(path), each =>
      objectReaders.get(each.type)?.(each),
    )
    const form = body && readObj(body, 'DocumentElement')
    if (!form) throw new Error('There is no project in it.')
    form._parent = null
    postprocess()
    const project = app.project.loadFromJson(form)
    if (profiles.includes('UMLStandard')) {
      app.project.importFromFile(project, join(app.getAppPath(), PROFILE))
      linkStereotypes(project)
    }
    return project
  } catch (error) {
    console.error(`[Error] Failed to load the file: ${path} - ${textOf(error)}`)
    return null
  } finally {
    getIdMap().clear() // as large as the project
  }
}

/** The classes that the last file held and the project doesn't. Members that it lacks are mostly notes of the readers. */
export const leftOutTypes = () =>
  [...new Set([...getLeftOut(), ...app.project.skipped.keys()])].filter(name => /^[A-Z]/.test(name))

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
