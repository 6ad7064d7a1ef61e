/*
 * Composes the icons of the wireframe elements, the diagram and the add-tab tool by joining simple
 * shapes with a plus sign. The coordinates stay within a square of 16 units, centred on 8, and the
 * results are exported as objects keyed by class or tool name.
 */
import * as s from 'tessaly/static/icons/shapes.mjs'

const { box, circle, data, dot, faint, path, plus, round } = s

/**
 * Runs from 4.5 to 11.5, which centres it in the button.
 */
const text = path('M4.5 8h7')
/**
 * The body shared by the wireframe and the mobile frame; a change shows in both.
 */
const phone = round(4.5, 1.5, 7, 13, 1.5)

/**
 * The first key holds two class names, parted by a space, for one drawing.
 */
export const element = {
  'WFElement WFFrame': round(2.5, 2.5, 11, 11, 2),
  WFWireframe: phone + faint('M6.5 5h3M6.5 7.5h3M6.5 10h3'),
  WFMobileFrame: phone + path('M7 12.5h2'),
  WFWebFrame: round(1.5, 2.5, 13, 11, 1) + path('M1.5 6h13M4 4.3h5'),
  WFDesktopFrame: round(1.5, 2.5, 13, 11, 1) + path('M1.5 6h13M11 3.8l1.2 1.200M12.2 3.800l-1.2 1.2'),
  WFButton: round(1.5, 4.5, 13, 7, 2) + text,
  WFText: path('M3.5 3.5h9M8 3.5v9.5'),
  WFRadio: circle(8, 8, 5.5) + dot(8, 8, 2.5),
  WFCheckbox: round(2.5, 2.5, 11, 11, 2) + path('M5 8l2.5 2.500L11 6'),
  WFSwitch: round(1.5, 4.5, 13, 7, 3.5) + dot(11, 8, 2),
  WFLink: path('M4 4.5h8M8 4.5v6M3 13.5h10'),
  WFTab: path('M1.5 12.500h2.500v-7h8v7h2.5'),
  WFTabList: path('M1.5 12.500v-6h5v6M6.5 6.500h5v6M1.5 12.500h13'),
  WFInput: round(1.5, 4.5, 13, 7, 1) + path('M4 6.5v3'),
  WFDropdown: round(1.5, 4.5, 13, 7, 1) + path('M9 7l1.5 2l1.5-2'),
  WFPanel: box(1.5, 3.5, 13, 9),
  WFImage: box(2.5, 2.5, 11, 11) + path('M2.5 2.5l11 11M2.5 13.5l11-11'),
  WFSeparator: path('M1.5 8h13') + faint('M3.5 4.500h9M3.5 11.500h9'),
  WFAvatar: circle(8, 8, 6.5) + circle(8, 6.5, 2) + path('M4.5 12.500c.5-4 6.5-4 7 0'),
  WFSlider: path('M1.5 8h4M10.5 8h4') + circle(8, 8, 2.5),
}

export const diagram = {
  WFWireframeDiagram:
    faint(data.rounded(0.5, 1.5, 15, 13, 2)) + path('M3.5 4h4v8h-4zM9.5 4h3M9.5 6.500h3M9.5 9h3'),
}

export const tool = { WFAddTab: path('M1.5 10h2V4.500h6V10h2') + plus }
