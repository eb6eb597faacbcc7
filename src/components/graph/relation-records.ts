import type { Relation } from './useRelations'

/** A relation as the service tells it. */
export const readRelation = ({
  from,
  to,
  relationship,
  relation,
  description,
  directional,
}: any): Relation => ({
  source: from,
  target: to,
  relationship: relationship || relation || '',
  description: description ?? '',
  directional: Boolean(Number(directional)) || directional === true || directional === 'true',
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
