/** A metaclass: one entry of a metamodel file, with its own name added. */
export interface Metaclass {
  name: string
  kind: 'class' | 'enum' | 'datatype'
  super?: string
  attributes?: MetaAttribute[]
  /** Names of the enumeration's values. */
  literals?: string[]
  /** The view class that shows a model class. */
  view?: string
  /** The view classes that a diagram accepts. */
  views?: string[]
  ordering?: number
}

export interface MetaAttribute {
  name: string
  kind: 'prim' | 'enum' | 'ref' | 'refs' | 'obj' | 'objs' | 'var' | 'custom'
  type: string
  default?: unknown
  visible?: boolean
  readOnly?: boolean
  multiline?: boolean
  embedded?: string
  transient?: boolean
  expand?: boolean
  options?: string[]
}

/** What may name a class of ours, which the editor completes, or something else. */
export type AnyName = ClassName | (string & {})

/** The same, but a name that is written out has to be one of ours: only lists and files may hold others. */
export type Known<Name extends string> = (string extends Name ? Name : never) | NoInfer<ClassName>

declare global {
  /** Every element, view and value class by its name. Typed for the classes of our own metamodels. */
  var type: TypeTable
  /** Every metaclass by its name. */
  var meta: Record<string, Metaclass>
}

// "constructor" and "toString" are legal names in a file, so these tables inherit nothing.
globalThis.type ??= Object.create(null)
globalThis.meta ??= Object.create(null)
globalThis.rules ??= []

/** Enters classes in `type` under their own names. */
export function registerTypes(...classes: { name: string }[]): void {
  for (const each of classes) type[each.name] = each
  makeMissingTypes()
}

const madeTypes = new WeakSet<object>()

/**
 * Makes the classes that a metamodel describes and nobody has written: they add nothing to their base. Metamodels and
 * classes come in any order, so a made class moves below its base as soon as that one is written.
 */
export function makeMissingTypes(): void {
  const done = new Set<string>()
  for (const name in meta) madeOrWritten(name, done)
}

function madeOrWritten(name: string, done: Set<string>): any {
  if (done.has(name)) return type[name]
  done.add(name)
  const base = meta[name]?.super
  const Base = base && madeOrWritten(base, done)
  if (Base && !type[name]) {
    type[name] = { [name]: class extends Base {} }[name]
    madeTypes.add(type[name])
  } else if (Base && madeTypes.has(type[name]) && Object.getPrototypeOf(type[name]) !== Base) {
    Object.setPrototypeOf(type[name], Base)
    Object.setPrototypeOf(type[name].prototype, Base.prototype)
  }
  return type[name]
}

/**
 * Whether the element is of one of the classes. Nothing is of one whose notation is missing, nor of what `type` holds
 * besides classes, such as `Color`.
 */
export function isA<Kind extends string>(
  element: unknown,
  ...kinds: Known<Kind>[]
): element is InstanceType<TypeTable[Kind]> {
  return kinds.some(kind => {
    const found: any = type[kind]
    return found?.prototype && element instanceof found
  })
}
