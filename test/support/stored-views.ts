/** What files do to views, told in Node and in a page alike. */
export function readViews(): { known: number; changed: string[] } {
  const names = Object.keys(type).filter(name => type[name].prototype instanceof type.View)
  const changed = names.filter(name => {
    const view = Object.assign(new type[name](), { fillColor: '#123456', lineColor: '#654321' })
    const written = app.repository.writeObject(view)
    app.repository.clear()
    const { subViews, fillColor, lineColor } = app.repository.readObject(written)
    return subViews.length !== view.subViews.length || fillColor !== '#123456' || lineColor !== '#654321'
  })
  return { known: names.length, changed }
}
