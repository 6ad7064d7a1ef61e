import { Element } from './element.js'
import { registerTypes } from './globals.js'
import { IdGenerator } from './id-generator.js'
import {
  DirectedRelationship,
  ExtensibleModel,
  Hyperlink,
  Model,
  Project,
  Relationship,
  RelationshipEnd,
  Tag,
  UndirectedRelationship,
} from './model.js'

registerTypes(
  IdGenerator,
  Element,
  Model,
  Tag,
  Hyperlink,
  ExtensibleModel,
  Relationship,
  DirectedRelationship,
  RelationshipEnd,
  UndirectedRelationship,
  Project,
)

export {
  DirectedRelationship,
  Element,
  ExtensibleModel,
  Hyperlink,
  IdGenerator,
  Model,
  Project,
  Relationship,
  RelationshipEnd,
  Tag,
  UndirectedRelationship,
}
