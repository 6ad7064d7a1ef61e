/*
 * Chooses the editor for an attribute by its kind and, for a primitive one, by its type. The
 * result is undefined where the tables have no entry, so a caller has to expect that.
 */
import type { MetaAttribute } from '../../core/globals.js'
import { defineCheckProperty, defineEnumProperty } from './choice-editors.js'
import { defineRefListProperty, defineRefProperty, defineVarProperty } from './element-editors.js'
import { defineImageProperty } from './image-editor.js'
import type { PropertyEditor } from './property-row.js'
import {
  defineComboProperty,
  defineIntegerProperty,
  defineMultilineTextProperty,
  defineRealProperty,
  defineTextProperty,
} from './text-editors.js'

/**
 * String is absent here because its editor also depends on options and multiline.
 */
const byType: Record<string, PropertyEditor> = {
  Boolean: defineCheckProperty,
  Integer: defineIntegerProperty,
  Real: defineRealProperty,
  Image: defineImageProperty,
}

const byKind: Record<string, PropertyEditor> = {
  enum: defineEnumProperty,
  ref: defineRefProperty,
  refs: defineRefListProperty,
  var: defineVarProperty,
}

/** Elements that an attribute owns are edited elsewhere: there is no editor for them. */
export function editorOf({ kind, type, options, multiline }: MetaAttribute): PropertyEditor | undefined {
  if (kind !== 'prim') return byKind[kind]
  if (type !== 'String') return byType[type]
  // Options win over multiline: a String that has both gets the combo editor.
  if (options) return defineComboProperty
  return multiline === true ? defineMultilineTextProperty : defineTextProperty
}
