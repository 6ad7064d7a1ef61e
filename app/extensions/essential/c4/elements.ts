/*
 * Registers whatever the model and view modules export, so a class exported there needs no entry
 * here.
 */
import { registerTypes } from 'tessaly/core/core.js'
import * as model from './model.js'
import * as views from './views.js'

registerTypes(...Object.values(model), ...Object.values(views))
