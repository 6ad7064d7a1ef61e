/*
 * Commands that create elements, set a property and open the tag editor. The creating ones fill in
 * what the caller left open, from the selection or the current diagram, and answer what the
 * factory returns. They write into the options object that they are given.
 */
import { valueAt } from '../core/property-path.js'
import type { CommandTable } from '../notation/command-table.js'
import type { CreationOptions } from '../notation/creation-options.js'
import { currentDiagram, selectedModel } from '../notation/picks.js'

export const modelCommands: CommandTable = {
  'model:tag-editor': ['Model: Tag Editor...', editTags],
}

/** For toolbox, quick edits and menus, which hand over what they know. */
export const creationCommands: CommandTable = {
  'factory:create-diagram': (options: CreationOptions = {}) => {
    options.parent ??= selectedModel() ?? app.project.getProject()
    return app.factory.createDiagram(options)
  },
  'factory:create-model': (options: CreationOptions = {}) => {
    // Other than for a diagram, the project doesn't step in as the parent when no model is
    // selected.
    options.parent ??= selectedModel()
    return app.factory.createModel(options)
  },
  'factory:create-model-and-view': (options: CreationOptions = {}) => {
    options.diagram ??= currentDiagram()
    if (!options.diagram) return
    // Replaces even a parent that the caller gave: the model goes to the owner of the diagram that
    // shows it.
    options.parent = options.diagram._parent
    return app.factory.createModelAndView(options)
  },
  'engine:set-property': setProperty,
}

function editTags(): void {
  const model = selectedModel()
  if (model instanceof type.ExtensibleModel) app.tagEditorDialog.showDialog(model) // others have no tags
}

interface PropertyChange {
  model: any
  property: string
  value: unknown
  /** The way from the model to the element that is meant: "end1". */
  'set-model'?: string
}

function setProperty({ model, property, value, 'set-model': path } = {} as PropertyChange): void {
  // With the path "end1" the property is set on the element found there, without a path on the
  // model itself.
  const element = path ? valueAt(model, path) : model
  app.engine.setProperty(element, property, value)
}
