import type { View } from 'tessaly/core/core.js'

/** Gives a new view the colour of its kind. It takes none from the kind that it derives from. */
export function takeFill(view: View, kind: string): void {
  const { preferences } = app
  view.fillColor = preferences.get(`sysml.${kind}.fillColor`) || preferences.get('view.fillColor', '#ffffff')
}
