import { computed, reactive, ref } from 'vue'
import type { PendingCreation } from '@/composables/send-once'
import { usePersistentWizard } from '@/composables/usePersistentWizard'
import type { LocalFile } from '@/platform/local-file'

const blank = {
  title: '',
  body: '',
  editor_note: '',
  /** Empty: none. */
  coins: '' as number | '',
  /** In Beijing; empty until its author chooses one. */
  response_deadline: '',
}
export type Words = typeof blank

/** What of a draft is kept on the device. */
interface Kept {
  words: Words
  /** The words as they were last sent, and that nobody knows what has come of them. */
  sent: string
  unanswered: PendingCreation | null
}

function createDraft(kept: Partial<Kept> | null) {
  const words = reactive({ ...blank })
  const photos = ref<LocalFile[]>([])
  const attempt = reactive<Pick<Kept, 'sent' | 'unanswered'>>({ sent: '', unanswered: null })
  const isOver = ref(false)
  /** A title that its author has not thought of is no draft yet. */
  const suggested = ref('')
  const isEmpty = computed(
    () =>
      !Object.entries(words).some(
        ([name, value]) => String(value).trim() && !(name === 'title' && value === suggested.value),
      ),
  )

  function suggest(title: string) {
    if (isEmpty.value || (title && !words.title.trim())) words.title = title
    suggested.value = title
  }

  const releasePhotos = () => photos.value.forEach(({ url }) => URL.revokeObjectURL(url))

  /** Words that were sent or emptied elsewhere take their photos with them. */
  function onChangedElsewhere(kept: Partial<Kept> | null) {
    Object.assign(words, blank, kept?.words)
    Object.assign(attempt, { sent: kept?.sent ?? '', unanswered: kept?.unanswered ?? null })
    if (kept) return
    releasePhotos()
    photos.value = []
  }
  onChangedElsewhere(kept)

  function finish() {
    isOver.value = true
    releasePhotos()
  }

  return {
    words,
    photos,
    attempt,
    isOver,
    unsaved: computed<Kept | null>(() => (isEmpty.value ? null : { words: { ...words }, ...attempt })),
    suggest,
    /** The service has taken it. */
    finish,
    onChangedElsewhere,
    open() {},
  }
}
export type Draft = ReturnType<typeof createDraft>

/** Words stay on the device, photos as long as the community is open, until the service has taken them. */
export function useDraft(key: string): Draft {
  const { wizard, open } = usePersistentWizard<Kept, Draft>('writing_draft', key, createDraft)
  open()
  return wizard.value!
}
