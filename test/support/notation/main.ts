/** Says how the notation's elements are created, and what its quick edits do. */
export function init(): void {
  const { factory, commands } = app

  factory.registerDiagramFn('SketchDiagram', (parent: any, options: any) =>
    factory.defaultDiagramFn(parent, options),
  )
  for (const node of ['SketchBox', 'SketchGroup', 'SketchStone']) {
    factory.registerModelFn(node, (parent: any, field: string, options: any) =>
      factory.defaultModelFn(parent, field, options),
    )
    factory.registerModelAndViewFn(node, (parent: any, diagram: any, options: any) =>
      factory.defaultModelAndViewFn(parent, diagram, options),
    )
  }
  factory.registerModelAndViewFn('SketchLine', (parent: any, diagram: any, options: any) =>
    factory.defaultDirectedRelationshipFn(parent, diagram, options),
  )
  factory.registerViewOfFn('SketchDiagram', (model: any, diagram: any, options: any) =>
    factory.defaultViewOnDiagramFn(model, diagram, options),
  )

  commands.register('sketch:rename', rename)
}

/** A name without a letter is refused. */
function rename(options: any): void {
  if (/\p{L}/u.test(options.value)) app.engine.setProperty(options.model, 'name', options.value)
  else options.result = false
}
