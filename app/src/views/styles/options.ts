/*
 * Holds the tables from which the style editor builds its buttons and its dropdown. In a numeric
 * table the first entry is the value written to a field that the editor names; in a text table it
 * is the name of the field itself, or of a command. The order of entries is the order on screen,
 * and each icon name gets the prefix "icon-tool-" when the button is made. Each inner list of the
 * arrangements becomes a toolbar of its own.
 */
import type { Choice } from '../../ui/widgets/choices.js'
import type { Option } from './controls.js'

// What the style editor offers: the value or field of each button, its title and its icon.

export const colors: Option<string>[] = [
  ['fillColor', 'Fill Color', 'fill-color'],
  ['lineColor', 'Line Color', 'line-color'],
  ['fontColor', 'Text Color', 'font-color'],
]

/**
 * The numbers are what the views store in lineStyle, so changing one changes what existing values
 * light up; the order can change freely.
 */
export const lineStyles: Option<number>[] = [
  [0, 'Rectilinear', 'rectilinear'],
  [1, 'Oblique', 'oblique'],
  [2, 'Rounded Rectilinear', 'rounded-rectilinear'],
  [3, 'Curve', 'curve'],
]

/**
 * Shown only while every selected view is a FreelineEdgeView, as are the two tables of line ends.
 */
export const lineModes: Option<number>[] = [
  [0, 'Solid', 'linemode-solid'],
  [1, 'Dotted', 'linemode-dotted'],
  [2, 'Dashed', 'linemode-dashed'],
]

/**
 * Uses the same numbers as the head ends; the field name given to the radios, tailEndStyle or
 * headEndStyle, tells them apart.
 */
export const tailEnds: Option<number>[] = [
  [0, 'Flat (Tail)', 'tail-end-style-flat'],
  [1, 'Stick Arrow (Tail)', 'tail-end-style-stick'],
  [2, 'Solid Arrow (Tail)', 'tail-end-style-solid'],
]

export const headEnds: Option<number>[] = [
  [0, 'Flat (Head)', 'head-end-style-flat'],
  [1, 'Stick Arrow (Head)', 'head-end-style-stick'],
  [2, 'Solid Arrow (Head)', 'head-end-style-solid'],
]

/**
 * Each entry is a separate boolean field, so any number of them can be on together, unlike the
 * numeric tables, where one choice replaces another.
 */
export const formats: Option<string>[] = [
  ['autoResize', 'Auto Resize', 'auto-resize'],
  ['showShadow', 'Show Shadow', 'show-shadow'],
  ['wordWrap', 'Word Wrap', 'wordwrap'],
]

/**
 * The value is what is stored and compared, the text what the user reads. A stored value that is
 * not in this list leaves the dropdown without a selection.
 */
export const stereotypeDisplays: Choice[] = [
  { value: 'none', text: 'None' },
  { value: 'label', text: 'Label' },
  { value: 'decoration', text: 'Decoration' },
  { value: 'decoration-label', text: 'Decoration with Label' },
  { value: 'icon', text: 'Icon' },
  { value: 'icon-label', text: 'Icon with Label' },
]

export const shownParts: Option<string>[] = [
  ['showVisibility', 'Show Visibility', 'show-visibility'],
  ['showNamespace', 'Show Namespace', 'show-namespace'],
  ['showProperty', 'Show Property', 'show-property'],
  ['showType', 'Show Type', 'show-type'],
]

/**
 * These work the other way round from the shown parts beside them: a pressed button stores true
 * for suppressing, so the part is on when the button is off.
 */
export const suppressedParts: Option<string>[] = [
  ['suppressAttributes', 'Suppress Attributes', 'suppress-attributes'],
  ['suppressOperations', 'Suppress Operations', 'suppress-operations'],
  ['suppressReceptions', 'Suppress Receptions', 'suppress-receptions'],
  ['suppressLiterals', 'Suppress Literals', 'suppress-literals'],
  ['suppressColumns', 'Suppress Columns', 'suppress-columns'],
]

/**
 * Listed as they lie on screen, not by number: Center stands second but stores 2, and Right stands
 * third but stores 1. A position must not be taken for a value.
 */
export const horizontalAlignments: Option<number>[] = [
  [0, 'Left', 'text-align-left'],
  [2, 'Center', 'text-align-center'],
  [1, 'Right', 'text-align-right'],
]

/**
 * The numbers go on from the horizontal ones without overlapping, and again differ from the order:
 * Middle is second and stores 5.
 */
export const verticalAlignments: Option<number>[] = [
  [3, 'Top', 'text-align-top'],
  [5, 'Middle', 'text-align-middle'],
  [4, 'Bottom', 'text-align-bottom'],
]

/** Commands that arrange the selected views, in groups. */
export const arrangements: Option<string>[][] = [
  [
    ['alignment:send-to-back', 'Send to Back', 'send-to-back'],
    ['alignment:bring-to-front', 'Bring to Front', 'bring-to-front'],
  ],
  [
    ['alignment:align-left', 'Align Left', 'align-left'],
    ['alignment:align-center', 'Align Center', 'align-center'],
    ['alignment:align-right', 'Align Right', 'align-right'],
  ],
  [
    ['alignment:align-top', 'Align Top', 'align-top'],
    ['alignment:align-middle', 'Align Middle', 'align-middle'],
    ['alignment:align-bottom', 'Align Bottom', 'align-bottom'],
  ],
  [
    ['alignment:space-equally-horizontally', 'Space Equally, Horizontally', 'align-space-even-horz'],
    ['alignment:space-equally-vertically', 'Space Equally, Vertically', 'align-space-even-vert'],
  ],
  [
    ['alignment:set-width-equally', 'Set Width Equally', 'set-width-equal'],
    ['alignment:set-height-equally', 'Set Height Equally', 'set-height-equal'],
    ['alignment:set-size-equally', 'Set Size Equally', 'set-size-equal'],
  ],
]
