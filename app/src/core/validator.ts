import type { Element } from './element.js'
import { isA } from './globals.js'
import type { Repository } from './project/repository.js'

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

declare global {
  /** Only the host fills them. */
  var rules: Rule[]
}

export interface Failure {
  id: string
  ruleId: string
  message: string
}

/** Runs all rules over a repository. */
export class Validator {
  repository: Repository

  /** The failures come rule by rule, though each element is taken only once. */
  validate(): Failure[] {
    const rulesOf = new Map<unknown, [Rule, Failure[]][]>()
    const results = rules.map((rule): [Rule, Failure[]] => [rule, []])
    for (const element of this.repository.getIdMap().values()) {
      const kind = element.constructor
      if (!rulesOf.has(kind))
        rulesOf.set(
          kind,
          results.filter(([rule]) => concerns(rule, element)),
        )
      for (const [rule, failures] of rulesOf.get(kind)!) {
        if (!satisfies(element, rule))
          failures.push({ id: element._id, ruleId: rule.id, message: rule.message })
      }
    }
    return results.flatMap(([, failures]) => failures)
  }
}

function concerns({ appliesTo, exceptions = [] }: Rule, element: Element): boolean {
  return isA(element, ...appliesTo) && !isA(element, ...exceptions)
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
