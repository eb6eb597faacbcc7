import { computed, ref, shallowRef } from 'vue'
import type { Id } from '@/api/records/reply'
import { isSameId } from '@/api/replies'

export interface Person {
  id: Id
  name: string
  type?: string
  identity?: string
}

/** What one is to another. */
export interface Relation {
  source: Id
  target: Id
  relationship: string
  description: string
  /** Holds from the source to the target alone. */
  directional: boolean
}

/** What differs between the places in which relations are edited. */
export interface RelationRules {
  /** How a relation reads in the list of one of its ends. */
  titleOf: (relation: Relation, person: Person) => string
  /** False when it may not be added, and the author has been told why. */
  add: (relation: NewRelation) => boolean
  remove: (relation: Relation) => void
  longest?: { relationship: number; description: number }
}
export type NewRelation = Omit<Relation, 'target'> & { target?: Id }
export const newRelation = (source: Id): NewRelation => ({
  source,
  relationship: '',
  description: '',
  directional: false,
})

export const isEnd = ({ source, target }: Relation, id: Id | undefined) =>
  isSameId(source, id) || isSameId(target, id)
export const nameIn = (people: Person[], id: Id) => people.find((person) => isSameId(person.id, id))?.name

export const isFromTo = (one: Relation, source: Id, target: Id) =>
  isSameId(one.source, source) && isSameId(one.target, target)

/** A relation to somebody who is gone is kept, but there is no place to draw it to. */
export const drawable = (relations: Relation[], people: Person[]) =>
  relations.filter(({ source, target }) =>
    [source, target].every((end) => people.some(({ id }) => isSameId(id, end))),
  )

/** Two of one pair are told apart by their order. */
function byPair(relations: Relation[]) {
  const seen = new Map<string, number>()
  return new Map(
    relations.map((relation) => {
      const pair = `${relation.source}>${relation.target}`
      seen.set(pair, (seen.get(pair) ?? 0) + 1)
      return [`${pair}#${seen.get(pair)}`, relation]
    }),
  )
}
const isSame = (one?: Relation, other?: Relation) => JSON.stringify(one) === JSON.stringify(other)

/** What the author has added, changed and removed since `before`, done to the list as it is now. */
export function changedAlike(now: Relation[], before: Relation[], mine: Relation[]): Relation[] {
  const [stored, known, own] = [now, before, mine].map(byPair) as [
    Map<string, Relation>,
    Map<string, Relation>,
    Map<string, Relation>,
  ]
  const kept = [...stored].flatMap(([pair, relation]) => {
    if (!known.has(pair)) return own.get(pair) ?? relation
    const changed = own.get(pair)
    if (!changed) return []
    return isSame(changed, known.get(pair)) ? relation : changed
  })
  const added = [...own].filter(([pair, relation]) => !stored.has(pair) && !isSame(relation, known.get(pair)))
  return [...kept, ...added.map(([, relation]) => relation)]
}

export interface UnsavedRelations {
  before: Relation[]
  mine: Relation[]
}

/** Relations while their author works on them: they are sent together, and lie over whatever the service holds by then. */
export function useRelations() {
  const rows = ref<Relation[]>([])
  const stored = shallowRef<Relation[]>([])
  const isChanged = computed(() => JSON.stringify(rows.value) !== JSON.stringify(stored.value))
  const copy = (relations: Relation[]): Relation[] => JSON.parse(JSON.stringify(relations))

  /** As the service keeps them now. */
  function take(relations: Relation[]) {
    rows.value = copy(changedAlike(relations, stored.value, rows.value))
    stored.value = copy(relations)
  }

  /** What was changed before the app was closed. */
  const takeUp = ({ before, mine }: UnsavedRelations) =>
    void (rows.value = copy(changedAlike(stored.value, before, mine)))
  const unsaved = computed<UnsavedRelations | null>(() =>
    isChanged.value ? { before: stored.value, mine: rows.value } : null,
  )

  const add = (relation: Relation) => void rows.value.push(relation)
  const remove = (relation: Relation) => void (rows.value = rows.value.filter((other) => other !== relation))
  const giveUp = () => void (rows.value = copy(stored.value))
  /** The service has taken the list as it was sent. */
  const markSaved = (sent: Relation[]) => void (stored.value = copy(sent))

  return { rows, stored, isChanged, unsaved, take, takeUp, add, remove, giveUp, markSaved }
}
