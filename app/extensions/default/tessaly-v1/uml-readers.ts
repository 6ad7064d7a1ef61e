/*
 * Importing this module registers the enumerations, model rows, view rows and post-processing
 * steps for the older format.
 */
import { registerEnumerations } from './enumerations.js'
import { modelRows } from './model-rows.js'
import { registerPostprocessors } from './post-processors.js'
import { register } from './rows.js'
import { viewRows } from './view-rows.js'

registerEnumerations()
register(modelRows)
register(viewRows)
registerPostprocessors()
