import type { Id } from './reply'

export interface GraphCharacter {
  id: Id
  name?: string
  /** `protagonist` or `main` for a main character. */
  type?: string
  /** The character's occupation or position in society (身份). */
  identity?: string
}

/**
 * A relationship between two characters. Most fields have two names, such as `from` and `source`. The first one that
 * is set is used.
 */
export interface StoredRelation {
  from?: Id
  source?: Id
  to?: Id
  target?: Id
  relationship?: string
  relation?: string
  description?: string
  directional?: boolean | number | string
}

/**
 * The characters of a novel, a world or a story, and the relationships between them. Some replies call them `nodes`
 * and `edges`.
 */
export interface RelationshipGraph {
  characters?: GraphCharacter[]
  nodes?: GraphCharacter[]
  relationships?: StoredRelation[]
  edges?: StoredRelation[]
}
