import type { Creations } from 'tessaly/notation/creations.js'

/** What every diagram offers, and the tags of any element. */
export const creations: Creations = {
  models: ['Tag'],
  nodes: ['Hyperlink'],
  drawings: {
    Text: 'UMLTextView',
    TextBox: 'UMLTextBoxView',
    FreeLine: 'FreelineEdgeView',
    Note: 'UMLNoteView',
    NoteLink: 'UMLNoteLinkView',
    Rect: 'RectangleView',
    RoundRect: 'RoundRectView',
    Ellipse: 'EllipseView',
    Image: 'ImageView',
  },
}
