/*
 * Registers SysML's model and view classes on import and re-exports both.
 */
import { registerClassesOf } from 'tessaly/core/core.js'
import * as model from './model/index.js'
import * as views from './views/index.js'

export * from './model/index.js'
export * from './views/index.js'

registerClassesOf(model, views)
