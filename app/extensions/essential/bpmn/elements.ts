/*
 * Registers the classes of the BPMN model and its view modules with the core as soon as the module
 * is loaded, so a further view module has to join this call.
 */
import { registerClassesOf } from 'tessaly/core/core.js'
import * as model from './model.js'
import * as activities from './views/activities.js'
import * as artifacts from './views/artifacts.js'
import * as bases from './views/bases.js'
import * as choreographies from './views/choreographies.js'
import * as events from './views/events.js'
import * as flows from './views/flows.js'
import * as swimlanes from './views/swimlanes.js'
import * as symbols from './views/symbols.js'

registerClassesOf(model, bases, activities, choreographies, events, symbols, artifacts, flows, swimlanes)
