import { ref, shallowRef } from 'vue'
import { api } from '@/api'
import { outcomeOf, refusalReason } from '@/api/outcomes'
import type { ApiReply, Id } from '@/api/records/reply'
import { isSuccess, isSameId, listOrEmpty, recordOrEmpty } from '@/api/replies'
import { withoutLoginPage } from '@/api/service-client'
import { useStillWanted } from '@/composables/useStillWanted'
import { useUnsavedBackup } from '@/composables/useUnsavedBackup'
import { onAppEvent } from '@/platform/events'
import { onShow } from '@/platform/page-hooks'
import { hasLoginToken } from '@/shell/login-gates'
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
  /** Returns false for users who can only look at the relations. */
  canEdit?: () => boolean
}

/** The save button stays disabled for this time after a reply, so that a double tap does not save twice. */
const doubleTapMs = 300

/**
 * Loads the characters of a novel, story or world with their relations. Keeps track of the character whose relations
 * are being edited, and saves all changes together.
 */
export function useRelationNet({ id, load, save, failedText, canEdit = () => true }: RelationSource) {
  const people = shallowRef<Person[]>([])
  const relations = useRelations()
  const loaded = ref(false)
  const loadError = ref('')
  const isWanted = useStillWanted()
  const unsavedBackup = useUnsavedBackup<UnsavedRelations>('relations', id, () => relations.unsaved.value)

  let newestRequest: Promise<ApiReply> | undefined
  let lastReload: Promise<void> | undefined
  const reload = () => (lastReload = loadRelations())

  function showLoaded({ data }: ApiReply) {
    const { characters, nodes, relationships, edges } = recordOrEmpty(data)
    people.value = listOrEmpty<Person>(characters ?? nodes).map(readPerson)
    relations.setStored(listOrEmpty(relationships ?? edges).map(readRelation))
  }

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
    showLoaded(reply)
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
   * Waits for the newest relations, and loads them again if that has failed. A save replaces all relations that the
   * service has stored, so it would delete those that the app has not loaded.
   */
  async function ensureReloaded() {
    await lastReload
    if (loadError.value) await reload()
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
  // The user may have added relations on another device, which the next save would delete. That save does not wait for
  // this request, so that it is as fast as usual.
  onShow(async () => {
    if (!loaded.value || saving.value || !canEdit() || !hasLoginToken()) return
    const [storedBefore, requestBefore] = [relations.stored.value, newestRequest]
    const reply = await outcomeOf(withoutLoginPage(load))
    // After a save or another request, this reply may be outdated.
    const isOutdated =
      saving.value || relations.stored.value !== storedBefore || newestRequest !== requestBefore
    if (isSuccess(reply) && reply.data && !isOutdated && isWanted()) showLoaded(reply)
  })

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
      await ensureReloaded()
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
