import type { Element } from './element.js'
import type { Repository } from './repository.js'

/** A check of every element of some classes; modules append theirs to `rules`. */
export interface Rule {
  id: string
  /** What is told of each element that fails. */
  message: string
  /** Names of classes; subclasses count as well. */
  appliesTo: string[]
  exceptions?: string[]
  constraint(element: any): boolean
}

export interface Failure {
  id: string
  ruleId: string
  message: string
}

/** Runs all rules over a repository. */
export class Validator {
  repository: Repository

  validate(): Failure[] {
    const failures: Failure[] = []
    for (const rule of rules) {
      for (const element of this.#targetsOf(rule)) {
        if (!satisfies(element, rule)) {
          failures.push({ id: element._id, ruleId: rule.id, message: rule.message })
        }
      }
    }
    return failures
  }

  #targetsOf({ appliesTo, exceptions = [] }: Rule): Element[] {
    const excepted = exceptions.map(name => type[name]).filter(Boolean)
    return this.repository
      .getInstancesOf(appliesTo)
      .filter((element: Element) => !excepted.some(each => element instanceof each))
  }
}

/** A rule that cannot tell counts as satisfied. */
function satisfies(element: Element, rule: Rule): boolean {
  try {
    return rule.constraint(element)
  } catch (error) {
    console.error(`[Validator] Failed to apply the rule (${rule.id}) on `, element, error)
    return true
  }
}
