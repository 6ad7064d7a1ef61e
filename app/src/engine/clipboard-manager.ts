import type { Diagram } from '../core/diagram.js'
import type { Element } from '../core/element.js'
import { buildTree } from '../core/files/element-tree.js'
import { type ElementForm, Writer } from '../core/files/writer.js'
import { elementFieldsOf } from '../core/project/reference-index.js'
import type { Repository } from '../core/project/repository.js'
import { View } from '../core/views/view.js'
import { host } from '../platform/host.js'
import { prepareForPasting } from './pasted-tree.js'

/** Where something was copied: a model's owner, or the diagram of views. */
export interface CopyContext {
  id: string
  type: string
  /** The owner's field that held the model. */
  field?: string | null
  /** The elements outside the copy that the views refer to. */
  refs?: string[]
}

interface ClipboardRecord {
  kind: 'model' | 'views' | null
  /** The class name of a model. */
  type: string | null
  data: ElementForm | ElementForm[] | null
  context?: CopyContext | null
}

/**
 * Keeps copies as text on the system's clipboard, so that they can be pasted in any window. Each call reads what is
 * there now, and each `getModel` or `getViews` makes new elements.
 */
export class ClipboardManager {
  repository!: Repository
  /** What was written or read last; null when the clipboard held something else. */
  clipboardData: ClipboardRecord | null = { kind: null, type: null, data: null, context: null }

  setModel(model: Element): void {
    const writer = this.#makeWriter()
    model.save(writer)
    const record: ClipboardRecord = { kind: 'model', type: model.getClassName(), data: writer.current }
    const owner = model._parent
    if (owner) record.context = { id: owner._id, type: owner.getClassName(), field: model.getParentField() }
    this.writeToClipboard(record)
  }

  setViews(views: View[]): void {
    const writer = this.#makeWriter()
    writer.writeObjArray('data', views)
    const record: ClipboardRecord = { kind: 'views', type: null, data: writer.current.data }
    const diagram = views[0]?.getDiagram()
    if (diagram) {
      record.context = { id: diagram._id, type: diagram.getClassName(), refs: outsideReferencesOf(views) }
    }
    this.writeToClipboard(record)
  }

  hasModel(): boolean {
    return this.readFromClipboard()?.kind === 'model'
  }

  hasViews(): boolean {
    return this.readFromClipboard()?.kind === 'views'
  }

  getElementType(): string | null {
    return this.readFromClipboard()?.type ?? null
  }

  getCopyContext(): CopyContext | null {
    return this.readFromClipboard()?.context ?? null
  }

  /** Null also when the model can't exist here: its class is unknown, or it joins something that isn't here. */
  getModel(): any {
    const record = this.readFromClipboard()
    if (record?.kind !== 'model' || !record.data) return null
    const tree = buildTree(record.data)
    prepareForPasting(tree, identifier => this.repository.get(identifier))
    return tree.root ?? null
  }

  /** With a diagram, only what can be there: no edge between the views of another one. */
  getViews(diagram?: Diagram): View[] | null {
    const record = this.readFromClipboard()
    if (record?.kind !== 'views' || !record.data) return null
    const tree = buildTree({ _type: 'Diagram', _id: record.context?.id, ownedViews: record.data })
    prepareForPasting(tree, identifier => {
      const element = this.repository.get(identifier)
      const isElsewhere = diagram && element instanceof View && element.getDiagram() !== diagram
      return isElsewhere ? undefined : element
    })
    return (tree.root as Diagram).ownedViews
  }

  readFromClipboard(): ClipboardRecord | null {
    try {
      this.clipboardData = JSON.parse(host.clipboard.readText())
    } catch {
      this.clipboardData = null
    }
    return this.clipboardData
  }

  writeToClipboard(record: ClipboardRecord): void {
    this.clipboardData = record
    host.clipboard.writeText(JSON.stringify(record))
  }

  #makeWriter(): Writer {
    return new Writer(element => !!this.repository.get(element._id))
  }
}

/** The identifiers of elements that the views and their sub-views refer to, apart from each other. */
function outsideReferencesOf(views: View[]): string[] {
  const tree = views.flatMap(view => {
    const found: any[] = []
    view.traverse(each => found.push(each))
    return found
  })
  const inside = new Set<Element | null>([...views.map(view => view._parent), ...tree])
  const outside = new Set<string>()
  for (const view of tree) {
    for (const field of elementFieldsOf(view).single) {
      if (view[field] && !inside.has(view[field])) outside.add(view[field]._id)
    }
  }
  return [...outside]
}
