import { computed, ref, shallowRef } from 'vue'
import type { Id } from '@/api/records/reply'
import { isSameId } from '@/api/replies'

export interface Person {
  id: Id
  name: string
  type?: string
  identity?: string
}

/** A relation between two characters, such as 师徒. */
export interface Relation {
  source: Id
  target: Id
  relationship: string
  description: string
  /** Whether the relation only applies from `source` to `target`, and not in the other direction. */
  directional: boolean
}

/** How relations are named, added and removed. This differs between novels, short stories and worlds. */
export interface RelationActions {
  /** Returns the title under which a relation is listed while the user edits the relations of `person`. */
  titleOf: (relation: Relation, person: Person) => string
  /** Returns false if the relation cannot be added. The user has then been told why. */
  add: (relation: NewRelation) => boolean
  remove: (relation: Relation) => void
  maxLengths?: { relationship: number; description: number }
}
export type NewRelation = Omit<Relation, 'target'> & { target?: Id }
export const newRelation = (source: Id): NewRelation => ({
  source,
  relationship: '',
  description: '',
  directional: false,
})

export const involves = ({ source, target }: Relation, id: Id | undefined) =>
  isSameId(source, id) || isSameId(target, id)
export const nameIn = (people: Person[], id: Id) => people.find((person) => isSameId(person.id, id))?.name

export const isFromTo = (one: Relation, source: Id, target: Id) =>
  isSameId(one.source, source) && isSameId(one.target, target)

/** Leaves out relations to deleted characters, because these characters have no node in the graph. */
export const drawableRelations = (relations: Relation[], people: Person[]) =>
  relations.filter(({ source, target }) =>
    [source, target].every((end) => people.some(({ id }) => isSameId(id, end))),
  )

/**
 * Maps relations by their characters. Two characters can have several relations, so the keys are numbered: `1>2#1`,
 * `1>2#2`.
 */
export function keyByPair(relations: Relation[]) {
  const countByPair = new Map<string, number>()
  return new Map(
    relations.map((relation) => {
      const pair = `${relation.source}>${relation.target}`
      countByPair.set(pair, (countByPair.get(pair) ?? 0) + 1)
      return [`${pair}#${countByPair.get(pair)}`, relation]
    }),
  )
}

/** Returns a text that is the same for lists with the same relations, whether their ids are numbers or text. */
const contentOf = (relations: Relation[]) =>
  JSON.stringify(
    relations.map(({ source, target, relationship, description, directional }) => [
      `${source}>${target}`,
      relationship,
      description,
      directional,
    ]),
  )
const isSame = (one: Relation, other?: Relation) =>
  other !== undefined && contentOf([one]) === contentOf([other])

/**
 * Applies the user's changes to the newest relations. `now` is the list of the service, `before` is the list that the
 * user started from, and `mine` is the same list after the user's changes.
 */
export function mergeChanges(now: Relation[], before: Relation[], mine: Relation[]): Relation[] {
  const [nowByPair, beforeByPair, mineByPair] = [now, before, mine].map(keyByPair) as [
    Map<string, Relation>,
    Map<string, Relation>,
    Map<string, Relation>,
  ]
  const kept = [...nowByPair].flatMap(([pair, relation]) => {
    if (!beforeByPair.has(pair)) return mineByPair.get(pair) ?? relation
    const changed = mineByPair.get(pair)
    if (!changed) return []
    return isSame(changed, beforeByPair.get(pair)) ? relation : changed
  })
  const added = [...mineByPair].filter(
    ([pair, relation]) => !nowByPair.has(pair) && !isSame(relation, beforeByPair.get(pair)),
  )
  return [...kept, ...added.map(([, relation]) => relation)]
}

export interface UnsavedRelations {
  before: Relation[]
  mine: Relation[]
}

/**
 * The relations that the user is editing. They are saved together. If newer relations arrive from the service
 * meanwhile, the unsaved changes are applied to them.
 */
export function useRelations() {
  const rows = ref<Relation[]>([])
  const stored = shallowRef<Relation[]>([])
  const isChanged = computed(() => contentOf(rows.value) !== contentOf(stored.value))
  const copy = (relations: Relation[]): Relation[] => JSON.parse(JSON.stringify(relations))

  /** Sets the relations that the service has stored, and keeps the user's unsaved changes. */
  function setStored(relations: Relation[]) {
    // If the service has nothing new, the rows stay as they are. Merging would move relations that the user has added, maybe
    // while they are typing in one of them.
    if (contentOf(relations) === contentOf(stored.value)) return
    rows.value = copy(mergeChanges(relations, stored.value, rows.value))
    stored.value = copy(relations)
  }

  /** Applies unsaved changes that were stored on the device before the app was closed. */
  const restoreChanges = ({ before, mine }: UnsavedRelations) =>
    void (rows.value = copy(mergeChanges(stored.value, before, mine)))
  const unsaved = computed<UnsavedRelations | null>(() =>
    isChanged.value ? { before: stored.value, mine: rows.value } : null,
  )

  const add = (relation: Relation) => void rows.value.push(relation)
  const remove = (relation: Relation) => void (rows.value = rows.value.filter((other) => other !== relation))
  const discardChanges = () => void (rows.value = copy(stored.value))
  /** Call this when the service has saved `sent`. Changes that the user has made during the request stay unsaved. */
  const markSaved = (sent: Relation[]) => void (stored.value = copy(sent))

  return {
    rows,
    stored,
    isChanged,
    unsaved,
    setStored,
    restoreChanges,
    add,
    remove,
    discardChanges,
    markSaved,
  }
}
