/*
 * Registers the classes of the model and its views together.
 */
import { registerClassesOf } from 'tessaly/core/core.js'
import * as model from './model.js'
import * as product from './product-view.js'
import * as views from './views.js'

registerClassesOf(model, views, product)
