import { computed, ref, shallowRef } from 'vue'
import { api } from '@/api'
import type { NovelCharacter } from '@/api/records/character'
import type { ApiReply, Id } from '@/api/records/reply'
import { accepted, listIn, recordIn, replyText } from '@/api/replies'
import { useNewest } from '@/composables/useNewest'
import { useUnsaved } from '@/composables/useUnsaved'
import { readRelation, sentRelation } from './relation-records'
import { isSameId, useRelations, type UnsavedRelations } from './useRelations'

/** Who is what to whom in a novel or a short story. `failedText`: when they have not come, and nobody has said why. */
export function useWorkRelations(workId: string, failedText: string) {
  const people = shallowRef<NovelCharacter[]>([])
  const relations = useRelations()
  const loaded = ref(false)
  const failure = ref('')
  const newest = useNewest()
  const unsaved = useUnsaved<UnsavedRelations>('relations', workId, () => relations.unsaved.value)

  async function reload() {
    const reply = await newest(api.getRelationshipNetwork(workId).catch(() => null))
    if (reply === undefined) return
    failure.value =
      accepted(reply) && reply?.data ? '' : replyText(accepted(reply) ? null : reply, failedText)
    if (failure.value) return
    const { characters, relationships } = recordIn(reply?.data)
    people.value = listIn<NovelCharacter>(characters)
    relations.take(listIn(relationships).map(readRelation))
    if (loaded.value) return
    loaded.value = true
    const kept = unsaved.read()
    if (kept) relations.takeUp(kept)
    unsaved.start()
  }

  const person = shallowRef<NovelCharacter>()
  const isOpen = ref(false)
  function edit(id: Id | undefined) {
    const found = people.value.find((other) => isSameId(other.id!, id))
    if (!found) return
    person.value = found
    isOpen.value = true
  }

  const saving = ref(false)
  /** Resolves with what the service says; undefined when it says nothing. */
  async function send(): Promise<ApiReply | undefined> {
    saving.value = true
    const sent = relations.rows.value.map((relation) => ({ ...relation }))
    const body = { novel_id: workId, relationships: sent.map(sentRelation), clear_all: true }
    const reply = await api.saveRelationships(body).catch(() => undefined)
    saving.value = false
    if (accepted(reply)) {
      relations.markSaved(sent)
      isOpen.value = false
    }
    return reply
  }

  return {
    people,
    named: computed(() => people.value.map(({ id, name }) => ({ id: id!, name }))),
    relations,
    loaded,
    failure,
    reload,
    person,
    isOpen,
    edit,
    saving,
    send,
  }
}

export type WorkRelations = ReturnType<typeof useWorkRelations>
