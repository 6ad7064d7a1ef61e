/*
 * Passes on five path functions, for named and default imports alike.
 */
import { basename, dirname, extname, join, resolve } from 'tessaly/platform/paths.js'

export { basename, dirname, extname, join, resolve }
export default { basename, dirname, extname, join, resolve }
