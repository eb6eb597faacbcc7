import type { Id } from './reply'

export interface RelatedPerson {
  id: Id
  name?: string
  type?: string
  identity?: string
}

/** What one is to another. Most fields have two names: the first that is there counts. */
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

/** Who is what to whom in a novel, in a world or in one of its stories. */
export interface RelationshipGraph {
  characters?: RelatedPerson[]
  nodes?: RelatedPerson[]
  relationships?: StoredRelation[]
  edges?: StoredRelation[]
}
