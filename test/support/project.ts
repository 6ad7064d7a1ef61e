/** An open project with its repository and engine, as a window has them. Importing this module loads UML. */
import assert from 'node:assert/strict'
import type { Element } from 'tessaly/core/element.js'
import { Repository } from 'tessaly/core/project/repository.js'
import { ClipboardManager } from 'tessaly/engine/clipboard-manager.js'
import { Engine } from 'tessaly/engine/engine.js'
import { ProjectManager } from 'tessaly/engine/project-manager.js'
import { Factory } from 'tessaly/notation/factory.js'
import { loadNotation } from './model.js'

await loadNotation('uml')

export class TestProject {
  readonly repository = new Repository()
  readonly engine = new Engine()
  readonly factory = new Factory()
  readonly clipboard = new ClipboardManager()
  readonly manager = new ProjectManager()

  constructor() {
    const { repository, engine } = this
    engine.repository = repository
    this.clipboard.repository = repository
    this.manager.repository = repository
    Object.assign(this.factory, { repository, engine, metamodelManager: app.metamodels })
    Object.assign(app, { repository, engine, factory: this.factory })
    this.manager.newProject()
  }

  get root(): any {
    return this.manager.getProject()
  }

  /** Adds an element of the class as one edit; the fields are set before. */
  add(className: string, parent: any = this.root, fields: object = {}, list = 'ownedElements'): any {
    return this.engine.addModel(parent, list, Object.assign(new type[className](), fields))
  }

  /** The element as the project has it now: undo and redo make new objects. */
  live(element: Element): any {
    return this.repository.get(element._id)
  }

  text(): string {
    return this.repository.writeObject(this.root)
  }

  /** Does the edit, and sees that undo leads back to the same text, redo forth again, and that the indexes hold. */
  edit(action: () => void): void {
    const before = this.text()
    action()
    const after = this.text()
    assert.notEqual(after, before, 'the edit changes something')
    this.checkIndexes()
    this.repository.undo()
    assert.equal(this.text(), before, 'undone')
    this.checkIndexes()
    this.repository.redo()
    assert.equal(this.text(), after, 'redone')
    this.checkIndexes()
  }

  /** The indexes hold exactly what the project's tree holds, as if built from scratch. */
  checkIndexes(): void {
    const elements = ownedTree(this.root)
    assert.deepEqual(new Set(this.repository.getIdMap().values()), elements)
    const references = new Map<string, number>()
    for (const element of elements as Set<any>) {
      for (const child of element.getChildren())
        assert.equal(child._parent, element, 'a child knows its owner')
      for (const { name, kind, embedded } of element.getMetaAttributes()) {
        if (kind !== 'ref' && kind !== 'refs') continue
        for (const target of [element[name] ?? []].flat()) {
          assert.equal(this.repository.get(target._id), target, `${name} holds a present element`)
          const key = `${element._id} → ${target._id}`
          if (!embedded && name !== '_parent') references.set(key, (references.get(key) ?? 0) + 1)
        }
      }
    }
    const indexed = [...this.repository._refMap].flatMap(([to, referrers]) =>
      [...referrers].map(([from, times]) => [`${from} → ${to}`, times] as const),
    )
    assert.deepEqual(new Map(indexed.sort()), new Map([...references].sort()))
  }
}

export function ownedTree(root: Element): Set<Element> {
  const tree = new Set([root])
  for (const element of tree) for (const child of element.getChildren()) tree.add(child)
  return tree
}
