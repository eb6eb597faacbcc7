import { ref, shallowRef } from 'vue'
import { api } from '@/api'
import { outcomeOf, refusalReason } from '@/api/outcomes'
import type { ApiReply, Id } from '@/api/records/reply'
import { isSuccess, isSameId, listOrEmpty, recordOrEmpty } from '@/api/replies'
import { useNewestRequest } from '@/composables/useNewestRequest'
import { useUnsavedBackup } from '@/composables/useUnsavedBackup'
import { onAppEvent } from '@/platform/events'
import { reportOutcome, type OutcomeOptions } from '@/shell/report-outcome'
import { readPerson, readRelation, sentRelation, type SentRelation } from './relation-records'
import { useRelations, type Person, type Relation, type UnsavedRelations } from './useRelations'

interface Source {
  /** Tells apart what is kept on the device. */
  id: string
  load: () => Promise<ApiReply>
  /** Takes the place of all that the service has stored. */
  save: (relationships: SentRelation[]) => Promise<ApiReply>
  /** When they have not come, and nobody has said why. */
  failedText: string
}

/** For so long a button that has just been answered takes no other tap. */
const doubleTap = 300

/** Who is what to whom, and whose relations are being edited. */
export function useRelationNet({ id, load, save, failedText }: Source) {
  const people = shallowRef<Person[]>([])
  const relations = useRelations()
  const loaded = ref(false)
  const failure = ref('')
  const newest = useNewestRequest()
  const unsaved = useUnsavedBackup<UnsavedRelations>('relations', id, () => relations.unsaved.value)

  async function reload() {
    const reply = await newest(outcomeOf(load()))
    if (reply === undefined) return
    failure.value =
      isSuccess(reply) && reply?.data ? '' : refusalReason(isSuccess(reply) ? null : reply, failedText)
    if (failure.value) return
    const { characters, nodes, relationships, edges } = recordOrEmpty(reply?.data)
    people.value = listOrEmpty<Person>(characters ?? nodes).map(readPerson)
    relations.take(listOrEmpty(relationships ?? edges).map(readRelation))
    if (loaded.value) return
    loaded.value = true
    const kept = unsaved.read()
    if (kept) relations.takeUp(kept)
    unsaved.start()
  }
  onAppEvent('loginSuccess', () => void (failure.value && reload()))

  const person = shallowRef<Person>()
  const isOpen = ref(false)
  function edit(id: Id | undefined) {
    const found = people.value.find((other) => isSameId(other.id, id))
    if (!found) return
    person.value = found
    isOpen.value = true
  }

  const saving = ref(false)
  /** True once the service has taken them. */
  async function send(
    change: OutcomeOptions,
    relationships: Relation[] = relations.rows.value,
  ): Promise<boolean> {
    saving.value = true
    const sent = relationships.map((relation) => ({ ...relation }))
    const isSaved = Boolean(await reportOutcome(save(sent.map(sentRelation)), change))
    setTimeout(() => (saving.value = false), doubleTap)
    if (isSaved) relations.markSaved(sent)
    return isSaved
  }

  return {
    id,
    people,
    relations,
    loaded,
    failure,
    reload,
    person,
    isOpen,
    edit,
    close: () => void (isOpen.value = false),
    saving,
    send,
    /** What was changed is on the device now, not in a second. */
    keep: unsaved.store,
  }
}

export type RelationNet = ReturnType<typeof useRelationNet>

/** The relations in a novel or a short story. */
export const useWorkRelations = (workId: string, failedText: string) =>
  useRelationNet({
    id: workId,
    load: () => api.getRelationshipNetwork(workId),
    save: (relationships) => api.saveRelationships({ novel_id: workId, relationships, clear_all: true }),
    failedText,
  })
