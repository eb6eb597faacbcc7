import { ref, shallowRef } from 'vue'
import { api } from '@/api'
import { outcomeOf, refusalReason } from '@/api/outcomes'
import type { ApiReply, Id } from '@/api/records/reply'
import { isSuccess, isSameId, listOrEmpty, recordOrEmpty } from '@/api/replies'
import { useStillWanted } from '@/composables/useStillWanted'
import { useUnsavedBackup } from '@/composables/useUnsavedBackup'
import { onAppEvent } from '@/platform/events'
import { reportOutcome, type OutcomeOptions } from '@/shell/report-outcome'
import { readPerson, readRelation, toSentRelation, type SentRelation } from './relation-records'
import { useRelations, type Person, type Relation, type UnsavedRelations } from './useRelations'

interface RelationSource {
  /** The id of the novel, story or world. Unsaved changes are stored on the device under this id. */
  id: string
  load: () => Promise<ApiReply>
  /** Replaces all relations that the service has stored. */
  save: (relationships: SentRelation[]) => Promise<ApiReply>
  /** Shown if the relations cannot be loaded and the service gives no reason. */
  failedText: string
}

/** The save button stays disabled for this time after a reply, so that a double tap does not save twice. */
const doubleTapMs = 300

/**
 * Loads the characters of a novel, story or world with their relations. Keeps track of the character whose relations
 * are being edited, and saves all changes together.
 */
export function useRelationNet({ id, load, save, failedText }: RelationSource) {
  const people = shallowRef<Person[]>([])
  const relations = useRelations()
  const loaded = ref(false)
  const loadError = ref('')
  const isWanted = useStillWanted()
  const unsavedBackup = useUnsavedBackup<UnsavedRelations>('relations', id, () => relations.unsaved.value)

  let newestRequest: Promise<ApiReply> | undefined
  let lastReload: Promise<void> | undefined
  const reload = () => (lastReload = loadRelations())

  /** Resolves when the newest relations have arrived, even if they were requested after this call. */
  async function loadRelations(): Promise<void> {
    const request = (newestRequest = outcomeOf(load()))
    const reply = await request
    if (request !== newestRequest) return lastReload
    // After the user has left the page, only a save that is still running needs the relations.
    if (!isWanted() && !saving.value) return
    loadError.value =
      isSuccess(reply) && reply?.data ? '' : refusalReason(isSuccess(reply) ? null : reply, failedText)
    if (loadError.value) return
    const { characters, nodes, relationships, edges } = recordOrEmpty(reply?.data)
    people.value = listOrEmpty<Person>(characters ?? nodes).map(readPerson)
    relations.setStored(listOrEmpty(relationships ?? edges).map(readRelation))
    if (loaded.value) return
    loaded.value = true
    const unsavedChanges = unsavedBackup.read()
    if (unsavedChanges) relations.restoreChanges(unsavedChanges)
    unsavedBackup.start()
  }
  onAppEvent('loginSuccess', () => {
    if (loadError.value) void reload()
  })

  /**
   * A save replaces all relations that the service has stored. So they are loaded again first: otherwise it would delete
   * those that the user has added on another device.
   */
  async function reloadOrThrow() {
    await reload()
    if (loadError.value) throw new Error(loadError.value)
  }

  const editedPerson = shallowRef<Person>()
  const isEditorOpen = ref(false)
  function openRelationEditor(id: Id | undefined) {
    const foundPerson = people.value.find((other) => isSameId(other.id, id))
    if (!foundPerson) return
    editedPerson.value = foundPerson
    isEditorOpen.value = true
  }

  const saving = ref(false)
  /**
   * Resolves with true if the service has saved the relations. Pass `selectSent` to leave out some of them, such as
   * duplicates.
   */
  async function saveAndReport(
    outcomeOptions: OutcomeOptions,
    selectSent = (rows: Relation[]) => rows,
  ): Promise<boolean> {
    saving.value = true
    let sentRelations: Relation[] = []
    async function sendRelations() {
      await reloadOrThrow()
      sentRelations = selectSent(relations.rows.value).map((relation) => ({ ...relation }))
      return save(sentRelations.map(toSentRelation))
    }
    const isSaved = Boolean(await reportOutcome(sendRelations(), outcomeOptions))
    setTimeout(() => (saving.value = false), doubleTapMs)
    if (isSaved) relations.markSaved(sentRelations)
    return isSaved
  }

  return {
    id,
    people,
    relations,
    loaded,
    loadError,
    reload,
    editedPerson,
    isEditorOpen,
    openRelationEditor,
    closeRelationEditor: () => void (isEditorOpen.value = false),
    saving,
    saveAndReport,
    /** Stores unsaved changes on the device now. Otherwise this happens a second after the last change. */
    storeUnsaved: unsavedBackup.store,
  }
}

export type RelationNet = ReturnType<typeof useRelationNet>

/** The relations between the characters of a novel or short story. */
export const useWorkRelations = (workId: string, failedText: string) =>
  useRelationNet({
    id: workId,
    load: () => api.getRelationshipNetwork(workId),
    save: (relationships) => api.saveRelationships({ novel_id: workId, relationships, clear_all: true }),
    failedText,
  })
