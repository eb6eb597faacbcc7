import { computed, ref } from 'vue'
import type { Id } from '@/api/records/reply'

export interface Person {
  id: Id
  name: string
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

export const isSameId = (one: Id | undefined, other: Id | undefined) => String(one) === String(other)
export const isPair = (one: Relation, source: Id, target: Id) =>
  isSameId(one.source, source) && isSameId(one.target, target)

/** Relations while their author works on them: they are sent together, and a new answer of the service waits for that. */
export function useRelations() {
  const rows = ref<Relation[]>([])
  const stored = ref('[]')
  const isChanged = computed(() => JSON.stringify(rows.value) !== stored.value)

  /** As the service keeps them. What the author has changed stays until it is saved or given up. */
  function take(relations: Relation[], { overChanges = false } = {}) {
    const keeps = isChanged.value && !overChanges
    stored.value = JSON.stringify(relations)
    if (!keeps) rows.value = relations
  }

  const add = (relation: Relation) => void rows.value.push(relation)
  const remove = ({ source, target }: Relation) =>
    void (rows.value = rows.value.filter((other) => !isPair(other, source, target)))
  const giveUp = () => void (rows.value = JSON.parse(stored.value))

  return { rows, isChanged, take, add, remove, giveUp }
}

export type Relations = ReturnType<typeof useRelations>
