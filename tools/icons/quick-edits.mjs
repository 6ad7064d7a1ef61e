// Icons of the buttons and choices beside an edited view: "icon-tool-" and the name.
import * as s from './shapes.mjs'

const { box, circle, dashed, dot, faint, filled, path } = s

/**
 * Shared by the three navigability icons, which differ only in what is added at the right end.
 */
const across = path('M1.5 8h13')
/**
 * Takes the centre; the radii are fixed. `oval(8, 12)` reaches from 9.5 to 14.5 in height, so the
 * dashed line of 'extended-usecase' starts right at its top.
 */
const oval = (x, y) => circle(x, y, 4.5, 2.5)
/**
 * Only the middle can be chosen, the heights are fixed. `person(4)` spans 1.5 to 6.5 with its
 * arms, which leaves room for the line from 7.5 on.
 */
const person = x => circle(x, 4, 1.5) + path(`M${x} 5.5v4M${x - 2.5} 7h5M${x} 9.5l-2.5 3.5M${x} 9.5l2.5 3.5`)
/**
 * Head, body and arms without legs; the body ends at y + 3.5. Whoever uses it adds the legs there:
 * at 12.5 for `small(8, 9)`, at 6 for `small(8, 2.5)`.
 */
const small = (x, y) => circle(x, y, 1) + path(`M${x} ${y + 1}v2.5M${x - 1.5} ${y + 2}h3`)

export const tool = {
  // Lines and their ends
  'end-order-hide': faint('M1.5 8h13') + path('M2 14L14 2'),
  'end-order-forward': path('M1.5 11.5h13') + filled('M6 3l5 3l-5 3z'),
  'end-order-backward': path('M1.5 11.5h13') + filled('M10 3l-5 3l5 3z'),
  'navigability-unspecified': across,
  navigable: across + path('M10.5 4l4 4l-4 4'),
  'not-navigable': across + path('M8.5 5l5 6M13.5 5l-5 6'),
  'aggregation-none': path('M1.5 8h4.5') + dashed('M6 8l4.2-3l4.3 3l-4.3 3z'),
  'aggregation-shared': path('M1.5 8h4.5M6 8l4.2-3l4.3 3l-4.3 3z'),
  'aggregation-composite': path('M1.5 8h4.5') + filled('M6 8l4.2-3l4.3 3l-4.3 3z'),
  qualifier: box(1.5, 4.5, 5, 7) + path('M6.5 8h8'),

  // Deployment
  'communicating-node': path('M1.5 8h5M6.5 6.5h6v6h-6zM6.5 6.5l2-3h6v6l-2 3M12.5 6.5l2-3'),
  'deployed-artifact': path('M4.5 7.5h4.5l2.5 2v5h-7z') + dashed('M8 7.5V2') + path('M5.5 4L8 1.5L10.5 4'),
  'deployed-component':
    path('M5.5 8.5v-1h7v7h-7v-1M4 8.5h3v1.5H4zM4 12h3v1.5H4z') +
    dashed('M8.5 7.5V2') +
    path('M6 4l2.5-2.5L11 4'),

  // Use cases
  'associated-actor': person(4) + path('M7.5 8h7'),
  'associated-usecase': path('M1.5 8h4') + oval(10, 8),
  'included-usecase': oval(8, 12) + dashed('M8 1.5v7') + path('M5.5 6L8 8.5L10.5 6'),
  'extended-usecase': oval(8, 12) + dashed('M8 9.5V2') + path('M5.5 4L8 1.5L10.5 4'),
  'extension-point': circle(8, 8, 6.5, 4.5) + path('M2.5 6h11') + dot(8, 9, 1),
  subactor: small(8, 9) + path('M8 12.5l-1.5 2M8 12.5l1.5 2') + path('M8 1.5L5.5 5h5zM8 5v2'),
  superactor: small(8, 2.5) + path('M8 6l-1.5 2M8 6l1.5 2') + path('M8 9L5.5 12h5zM8 12v3'),
}
