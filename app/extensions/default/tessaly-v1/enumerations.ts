/*
 * Tells the reader what the literals of older files become: texts that a form can hold, or numbers
 * that other code has to interpret. Those numbers must agree with their users: the model rows ask
 * for 1 at Changeability, which is ckFrozen, and the post-processors turn pkSynchronization, 0,
 * into 'join' or 'fork'. Some differences get lost, as iokBreak and iokRegion both become 'seq'.
 */
import { enumerations } from './reader.js'

/** Numbers stand for what is a truth value now, or what later steps have to decide. */
const literals: Record<string, Record<string, string | number>> = {
  UMLAggregationKind: { akNone: 'none', akAggregate: 'shared', akComposite: 'composite' },
  UMLCallConcurrencyKind: { cckSequential: 'sequential', cckGuarded: 'guarded', cckConcurrent: 'concurrent' },
  UMLChangeableKind: { ckChangeable: 0, ckFrozen: 1, ckAddOnly: 2 },
  UMLOrderingKind: { okUnordered: 0, okOrdered: 1 },
  UMLParameterDirectionKind: { pdkIn: 'in', pdkInout: 'inout', pdkOut: 'out', pdkReturn: 'return' },
  UMLScopeKind: { skInstance: 0, skClassifier: 1 },
  UMLVisibilityKind: {
    vkPublic: 'public',
    vkProtected: 'protected',
    vkPrivate: 'private',
    vkPackage: 'package',
  },
  UMLPseudostateKind: {
    pkChoice: 'choice',
    pkDeepHistory: 'deepHistory',
    pkSynchronization: 0,
    pkInitial: 'initial',
    pkJunction: 'junction',
    pkShallowHistory: 'shallowHistory',
    pkDecision: 1,
  },
  UMLInteractionOperatorKind: {
    iokSeq: 'seq',
    iokAlt: 'alt',
    iokOpt: 'opt',
    iokBreak: 'seq',
    iokPar: 'par',
    iokStrict: 'strict',
    iokLoop: 'loop',
    iokRegion: 'seq',
    iokNeg: 'neg',
    iokAssert: 'assert',
    iokIgnore: 'ignore',
    iokConsider: 'consider',
  },
  UMLMessageSignatureKind: { mskNone: 0, mskTypeOnly: 1, mskNameOnly: 2, mskNameAndType: 3 },
  LineStyleKind: { lsRectilinear: 0, lsOblique: 1 },
  EdgePositionKind: { epHead: 0, epMiddle: 1, epTail: 2 },
  UMLStereotypeDisplayKind: {
    sdkLabel: 'label',
    sdkIcon: 'icon',
    sdkNone: 'none',
    sdkDecoration: 'decoration',
  },
  UMLSwimlaneDirectionKind: { slkVertical: 0, slkHorizontal: 1 },
}

export function registerEnumerations(): void {
  // Each enumeration gets a Map of its own, so an unknown literal gives undefined, while a plain
  // object would also answer to inherited names such as 'constructor'.
  for (const [name, each] of Object.entries(literals)) enumerations.set(name, new Map(Object.entries(each)))
}
