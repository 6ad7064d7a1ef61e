/*
 * Derives ticks and enabled states from the selection and the preferences and hands both to the
 * menu in one call. It keeps nothing between calls, so it has to run again after either changes.
 */
import { Element } from '../../core/element.js'
import { EdgeView } from '../../core/views/edge-view.js'
import { selectedModel, selectedViews } from './picks.js'

/** Keeps the menu items in step with the selection. */
export function updateMenus(): void {
  const views = selectedViews()
  const common = (field: string) => Element.mergeProps(views, field)
  const lineStyle = common('lineStyle')
  const checked = {
    'format.linestyle.rectilinear': lineStyle === EdgeView.LS_RECTILINEAR,
    'format.linestyle.oblique': lineStyle === EdgeView.LS_OBLIQUE,
    'format.linestyle.roundrect': lineStyle === EdgeView.LS_ROUNDRECT,
    'format.linestyle.curve': lineStyle === EdgeView.LS_CURVE,
    'format.auto-resize': common('autoResize') === true,
    'format.show-shadow': common('showShadow') === true,
  }
  // Taking the keys of the ticks disables those items, too, when no view is selected. The grid
  // items join later, in the call below, and so stay out of this rule.
  const aboutViews = ['format.font', 'format.fill-color', 'format.line-color', ...Object.keys(checked)]
  const enabled = {
    'edit.delete-from-model': selectedModel()?.canDelete() === true,
    ...Object.fromEntries(aboutViews.map(item => [item, views.length > 0])),
  }
  app.menu.updateStates(null, enabled, {
    ...checked,
    'view.show-grid': app.preferences.get('diagramEditor.showGrid') === true,
    'view.snap-to-grid': app.preferences.get('diagramEditor.snapToGrid') === true,
  })
}
