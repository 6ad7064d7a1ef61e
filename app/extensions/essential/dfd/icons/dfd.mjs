// Icons of the data flow notation.
import { across, box, data, faint, path, plus, round, solidArrow } from 'tessaly/static/icons/shapes.mjs'

const sheet = faint(data.rounded(0.5, 1.5, 15, 13, 2))
const store = path('M14.5 4.500H1.500v7H14.500M5.5 4.500v7')

export const element = {
  DFDElement: box(1.5, 3.5, 13, 9),
  DFDExternalEntity: box(1.5, 3.5, 13, 9),
  DFDProcess: round(1.5, 2.5, 13, 11, 3) + path('M1.5 6.500h13'),
  DFDDataStore: store,
  DFDDataFlowModel: round(1.5, 1.5, 6, 5, 2) + path('M14.5 9.500h-6v5h6M4.5 6.500v5.500h4'),
}

export const relationship = { DFDDataFlow: across() + solidArrow() }

export const diagram = {
  DFDDiagram: sheet + round(3, 4, 4.5, 4, 1) + path('M13 8.500H9.500v3.500h3.500M5.3 8v2.300h4'),
}

// What is added lies above the line when data come in, and below when they go out.
const inwards = path('M6.5 8v6M4.5 12l2 2l2-2')
const outwards = path('M6.5 1v6M4.5 5l2 2l2-2')

export const tool = {
  'incoming-external-entity': box(1.5, 1.5, 10, 6) + inwards + plus,
  'incoming-process': round(1.5, 1.5, 10, 6) + inwards + plus,
  'outgoing-process': outwards + round(1.5, 8.5, 9, 6) + plus,
  'outgoing-datastore': outwards + path('M9.5 8.500H1.500v6H9.500M4.5 8.500v6') + plus,
}
