// Everything that drawing needs: values, coordinates, the canvas and its marks.
import './globals.js'
import { Canvas } from './graphics/canvas.js'
import { Color } from './graphics/color.js'
import * as Coord from './graphics/coord.js'
import { GridFactor, ZoomFactor } from './graphics/factors.js'
import { Font } from './graphics/font.js'
import * as GraphicUtils from './graphics/graphic-utils.js'
import { Point } from './graphics/point.js'
import { Points } from './graphics/points.js'
import { Rect } from './graphics/rect.js'

export { KeptPicture } from './graphics/kept-picture.js'
export { pictures } from './graphics/pictures.js'
export { Canvas, Color, Coord, Font, GraphicUtils, GridFactor, Point, Points, Rect, ZoomFactor }

Object.assign(type, { Point, Rect, Color, Font, ZoomFactor, GridFactor, Points, Coord, Canvas, GraphicUtils })

// Attributes may have these types; they are no element classes and have no attributes of their own.
Object.assign(meta, { Font: { kind: 'datatype' }, Points: { kind: 'datatype' } })
