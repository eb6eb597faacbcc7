import { computed, reactive, ref, watch } from 'vue'
import type { PendingCreation } from '@/composables/send-once'
import { usePersistentWizard } from '@/composables/usePersistentWizard'
import { unsavedBackupKey } from '@/composables/useUnsavedBackup'
import { appBridge } from '@/platform/app-bridge'
import type { LocalFile } from '@/platform/local-file'

const emptyFields = {
  title: '',
  body: '',
  editor_note: '',
  /** The bounty of a request for help; empty if there is none. */
  coins: '' as number | '',
  /**
   * Until when a request for help can be answered, in Beijing time. Empty as long as the author keeps the default,
   * which the form calculates each time it opens.
   */
  response_deadline: '',
}
export type DraftFields = typeof emptyFields

export interface DraftPhoto extends LocalFile {
  /** The `src` of the image. It is released when the photo is removed or the draft is published. */
  url: string
}

/** The part of a draft that is stored on the device. The app keeps the photos until it is closed. */
interface StoredDraft {
  /** The texts and other fields of the draft. Keep the name `words`: drafts on users' devices already use it. */
  words: DraftFields
  /**
   * The fields as they were last sent, as JSON text. If the service's reply is lost, they help to find the created
   * post.
   */
  sent: string
  /** The last request to publish the draft, if its reply was lost. The post may have been created all the same. */
  unanswered: PendingCreation | null
}

function createDraft(key: string, stored: Partial<StoredDraft> | null) {
  const fields = reactive({ ...emptyFields })
  const photos = ref<DraftPhoto[]>([])
  /** True on phones from the moment the album or the camera opens until the picked photos are in `photos`. */
  const isAddingPhotos = ref(false)
  const lastAttempt = reactive<Pick<StoredDraft, 'sent' | 'unanswered'>>({ sent: '', unanswered: null })
  const isOver = ref(false)
  /** The title that the page has proposed. A draft with nothing but this title counts as empty. */
  const suggestedTitle = ref('')
  const isEmpty = computed(
    () =>
      !Object.entries(fields).some(
        ([name, value]) => String(value).trim() && !(name === 'title' && value === suggestedTitle.value),
      ),
  )

  function suggestTitle(title: string) {
    if (isEmpty.value || (title && !fields.title.trim())) fields.title = title
    suggestedTitle.value = title
  }

  const releasePhotos = () => photos.value.forEach(({ url }) => URL.revokeObjectURL(url))

  /**
   * Takes over what another window of the community has stored. If the draft was sent or emptied there, its photos
   * are removed here as well.
   */
  function onChangedElsewhere(stored: Partial<StoredDraft> | null) {
    Object.assign(fields, emptyFields, stored?.words)
    Object.assign(lastAttempt, { sent: stored?.sent ?? '', unanswered: stored?.unanswered ?? null })
    if (stored) return
    releasePhotos()
    photos.value = []
  }
  onChangedElsewhere(stored)

  const photosKey = unsavedBackupKey('writing_photos', key)
  /** The list that the app keeps, as this window has last stored or read it. */
  let keptPhotos: readonly LocalFile[] | undefined
  const keepPhotos = (kept: DraftPhoto[]) => void (keptPhotos = appBridge.keepPhotos?.(photosKey, kept))
  /**
   * Whether photos that arrive in this window come too late for the draft: it was published, or the user has opened it
   * in another window of the community since. Such photos are dropped. Otherwise the next post could contain them.
   */
  const isOutdated = () => isOver.value || appBridge.findKeptPhotos?.(photosKey) !== keptPhotos
  watch(photos, (changed) => isOutdated() || keepPhotos(changed), { flush: 'sync' })

  /** Takes over the photos from before the community was closed, or from another window of it. */
  function syncPhotos() {
    const kept = appBridge.findKeptPhotos?.(photosKey)
    // From now on, the list belongs to this window. Photos that arrive late in another one are dropped.
    if (!kept) return keepPhotos(photos.value)
    if (kept === keptPhotos) return
    keptPhotos = kept
    releasePhotos()
    photos.value = kept.map((photo) => ({ ...photo, url: URL.createObjectURL(photo.blob) }))
  }

  function finish() {
    isOver.value = true
    releasePhotos()
    keepPhotos([])
  }

  return {
    fields,
    photos,
    isAddingPhotos,
    lastAttempt,
    isOver,
    unsavedDraft: computed<StoredDraft | null>(() =>
      isEmpty.value ? null : { words: { ...fields }, ...lastAttempt },
    ),
    suggestTitle,
    /** Call this when the draft has been published. */
    finish,
    onChangedElsewhere,
    open: syncPhotos,
  }
}
export type Draft = ReturnType<typeof createDraft>

/**
 * Opens the draft of a post. `key` is the kind of post; for an answer, it also contains the topic's id. The texts are
 * stored on the device until the post is published. Photos are only kept until the app is closed.
 */
export function useDraft(key: string): Draft {
  const { wizard, open } = usePersistentWizard<StoredDraft, Draft>('writing_draft', key, (stored) =>
    createDraft(key, stored),
  )
  open()
  return wizard.value!
}
