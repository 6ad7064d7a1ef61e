import type { Element } from '../core/element.js'
import { EventEmitter } from '../core/event-emitter.js'
import { type ElementTree, readTree, renewIdentifiers } from '../core/files/element-tree.js'
import { type PlainTally, Tally } from '../core/files/tally.js'
import { Project } from '../core/model.js'
import type { Repository } from '../core/project/repository.js'
import { files } from '../platform/files.js'
import { lostLetters } from './lost-letters.js'

/** Under this name the store keeps the file opened last, for a start that goes on with it. */
export const WORKING_FILE = '__working_filename'

export interface ProjectEvents {
  projectCreated: [project: Project]
  /** The file is null for a project that has none yet. */
  projectLoaded: [file: string | null, project: any]
  projectSaved: [file: string, project: any]
  beforeProjectClose: [file: string | null, project: any]
  projectClosed: []
  /** The file is null for what came from elsewhere. */
  imported: [file: string | null, element: Element, skipped: ReadonlyMap<string, number>]
  exported: [file: string, element: Element]
}

/** The open project of a window and its file, and the ways from one project to the next. */
export class ProjectManager extends EventEmitter<ProjectEvents> {
  repository!: Repository
  project: any = null
  /** Null for a project that has no file yet. */
  filename: string | null = null
  /**
   * What the open project's file holds beyond the project, each with its number of elements, by the names of classes and
   * members that nothing here knows, that lead nowhere, or that a merge has doubled. Saving over that file loses them.
   */
  skipped = new Tally()

  getProject(): any {
    return this.project
  }

  getFilename(): string | null {
    return this.filename
  }

  newProject(): Project {
    const project = new Project()
    this.repository.clear()
    this.repository.getIdMap().set(project._id, project)
    this.#hold(project, null)
    this.announce('projectCreated', project)
    return project
  }

  closeProject(): void {
    this.announce('beforeProjectClose', this.filename, this.project)
    this.#hold(null, null)
    this.repository.clear()
    this.announce('projectClosed')
  }

  save(fullPath: string): any {
    files.writeDocument(fullPath, this.repository.writeObject(this.project))
    this.#hold(this.project, fullPath)
    this.repository.setModified(false)
    this.announce('projectSaved', fullPath, this.project)
    return this.project
  }

  /** Opens a project file; null when it is empty. A file that can't be read leaves the open project as it is. */
  load(fullPath: string): any {
    const text = files.readDocument(fullPath)
    return this.#open(text, fullPath, lostLetters(fullPath, text))
  }

  /** Opens a project file as a new project that has no file yet. */
  loadAsTemplate(fullPath: string): any {
    const text = files.readText(fullPath)
    return this.#open(text, null, lostLetters(fullPath, text))
  }

  /** Brings back a copy of unsaved work as a project that has no file yet. What the copy lacked already counts as skipped, too. */
  recover(fullPath: string, lacking: PlainTally): any {
    return this.#open(files.readText(fullPath), null, lacking)
  }

  loadFromJson(data: unknown): any {
    return this.#open(data, null)
  }

  /** Adds a fragment file's element to the parent. The same fragment may come many times. */
  importFromFile(parent: Element, fullPath: string): any {
    const text = files.readText(fullPath)
    if (!text) return null
    const tree = readTree(text)
    tree.skipped.addAll(lostLetters(fullPath, text))
    renewIdentifiers(tree)
    return this.#import(parent, tree, fullPath)
  }

  /** Keeps the identifiers of the data, unless the project has one of them already. */
  importFromJson(parent: Element, data: unknown): any {
    if (!data) return null
    const tree = readTree(data)
    const { repository } = this
    if ([...tree.elements.keys()].some(identifier => repository.get(identifier))) renewIdentifiers(tree)
    return this.#import(parent, tree, null)
  }

  exportToFile<Exported extends Element>(elem: Exported, fullPath: string): Exported {
    files.write(fullPath, this.repository.writeObject(elem))
    this.announce('exported', fullPath, elem)
    return elem
  }

  #open(data: unknown, filename: string | null, lacking?: PlainTally): any {
    if (!data) return null
    const tree = readTree(data)
    if (lacking) tree.skipped.addAll(lacking)
    this.closeProject()
    this.#hold(this.repository.enterTree(tree), filename, tree.skipped)
    this.repository.setModified(false)
    this.announce('projectLoaded', filename, this.project)
    return this.project
  }

  #hold(project: any, filename: string | null, skipped = new Tally()): void {
    this.project = project
    this.filename = filename
    this.skipped = skipped
  }

  #import(parent: Element, tree: ElementTree, filename: string | null): any {
    const element = this.repository.enterTree(tree)
    this.repository.perform(
      '',
      builder => {
        builder.fieldInsert(parent, 'ownedElements', element)
        builder.fieldAssign(element, '_parent', parent)
      },
      true,
    )
    this.repository.setModified(true)
    this.announce('imported', filename, element, tree.skipped)
    return element
  }
}
