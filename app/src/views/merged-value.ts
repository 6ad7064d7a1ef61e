import { Element } from '../core/element.js'

/** What elements have in common in a field. */
export interface MergedValue {
  /** Null where they differ or have nothing. */
  value: any
  /** Whether they differ. */
  isMixed: boolean
}

export function mergeValues(elements: readonly object[], field: string): MergedValue {
  const value = Element.mergeProps(elements as Element[], field)
  return { value, isMixed: value === null && elements.some(each => (each as any)[field] != null) }
}
