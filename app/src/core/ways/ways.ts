// How lines find their ways. Everybody else comes in by this file.
export { forgetWay, isLed, keepWays, leadAnew, rememberWay, straighten } from './led-lines.js'
export { TOUCHING } from './measures.js'
export { boxAmong, leadMovedLines } from './moved-lines.js'
export { type Course, leadEdges } from './routes.js'
export { WayFinder } from './way-finder.js'
