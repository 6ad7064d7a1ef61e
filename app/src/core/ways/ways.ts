// How lines find their ways. Everybody else comes in by this file.
export { forgetWay, isLed, keepWays, leadAnew, rememberWay, straighten } from './led-lines.js'
export { TOUCHING } from './measures.js'
export { boxAmong, leadMovedLines, pastOf } from './moved-lines.js'
export { type Past, pastWithout } from './past.js'
export { type Course, leadEdges } from './routes.js'
export { WayFinder } from './way-finder.js'
export { comeBack, findDisturbed, findReturning, leadAgain } from './ways-around.js'
