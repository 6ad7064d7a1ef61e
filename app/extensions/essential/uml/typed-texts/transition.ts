import type { Element } from 'tessaly/core/element.js'
import type { OperationBuilder } from 'tessaly/core/project/operation-builder.js'
import { insertModel } from 'tessaly/notation/creation-steps.js'
import { UMLEvent, UMLOpaqueBehavior, type UMLTransition } from '../elements.js'
import { plain } from './fields.js'
import { assign, drop } from './steps.js'

interface Line {
  triggers: string[]
  guard: string | null
  effect: string | null
}

/** Only the first effect is shown, but without it all go. A guard can be changed here, but not taken away. */
export function writeTransition(transition: UMLTransition, { triggers, guard, effect }: Line): void {
  const [shown] = transition.effects
  app.engine.edit('change transition', builder => {
    const dropped = writeTriggers(builder, transition, triggers.map(plain))
    if (guard) assign(builder, transition, { guard: plain(guard) })
    if (effect && shown) assign(builder, shown, { name: plain(effect) })
    else if (effect) add(builder, transition, 'effects', new UMLOpaqueBehavior(), effect)
    else dropped.push(...transition.effects)
    drop(builder, dropped)
  })
}

/** Triggers stay by their place; answers those that go. A blank stands for none, or for one that has no name. */
function writeTriggers(builder: OperationBuilder, transition: UMLTransition, names: string[]): Element[] {
  const present = transition.triggers
  names.forEach((name, i) => {
    if (name && present[i]) assign(builder, present[i], { name })
    else if (name) add(builder, transition, 'triggers', new UMLEvent(), name)
  })
  return present.filter((each, i) => !names[i] && (each.name || i >= names.length))
}

function add(builder: OperationBuilder, owner: UMLTransition, field: string, model: any, name: string): void {
  Object.assign(model, { name: plain(name), _parent: owner })
  insertModel(builder, model, field)
}
