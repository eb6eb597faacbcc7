import type { Person, Relation } from './useRelations'

/**
 * Somebody as the service tells of them, who may have neither a name nor a place in life yet. The name is only shown:
 * what is sent goes by ids.
 */
export const readPerson = (told: Person): Person => ({
  ...told,
  name: String(told.name ?? '').trim() || '未命名',
  identity: told.identity ?? '',
})

/** A relation as the service tells it. */
export const readRelation = (told: any): Relation => ({
  source: told.from ?? told.source,
  target: told.to ?? told.target,
  relationship: told.relationship || told.relation || '',
  description: told.description ?? '',
  directional: Boolean(Number(told.directional)) || told.directional === true || told.directional === 'true',
})

/** The same as the service takes it. */
export const sentRelation = ({ source, target, relationship, description, directional }: Relation) => ({
  from_id: source,
  to_id: target,
  relation: relationship,
  description,
  type: 'other',
  directional,
})
export type SentRelation = ReturnType<typeof sentRelation>
