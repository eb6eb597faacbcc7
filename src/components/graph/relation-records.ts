import type { Person, Relation } from './useRelations'

/**
 * Reads a character from a reply. A character without a name is called 未命名 on the screen. The service never receives
 * this text: when relations are saved, only the ids of their characters are sent.
 */
export const readPerson = (record: Person): Person => ({
  ...record,
  name: String(record.name ?? '').trim() || '未命名',
  identity: record.identity ?? '',
})

/**
 * Reads a relation from a reply. Depending on the API call, its characters are in `from` and `to`, or in `source` and
 * `target`.
 */
export const readRelation = (record: any): Relation => ({
  source: record.from ?? record.source,
  target: record.to ?? record.target,
  relationship: record.relationship || record.relation || '',
  description: record.description ?? '',
  directional:
    Boolean(Number(record.directional)) || record.directional === true || record.directional === 'true',
})

export const toSentRelation = ({ source, target, relationship, description, directional }: Relation) => ({
  from_id: source,
  to_id: target,
  relation: relationship,
  description,
  type: 'other',
  directional,
})
export type SentRelation = ReturnType<typeof toSentRelation>
