import { computed, ref, shallowRef } from 'vue'
import type { IntelParts } from '@/api/records/chapter-intel'

/** Characters that count as words: everything but white space. */
export const countWords = (text: string) => text.replace(/\s/g, '').length

const isBlank = (text: string) => !text.trim()

/** The line breaks that a text field gives back, so that what is compared is what is seen. */
const withLineFeeds = (text: string) => text.replace(/\r\n?/g, '\n')

/** What the editor shows of a stored text. The stored one changes only when the author saves. */
export const readStoredText = (text: string | null | undefined) =>
  withLineFeeds(text ?? '')
    .replaceAll('*', ' ')
    .replace(/\n{3,}/g, '\n\n')

export interface Held {
  text: string
  /** What the service found in this very text, if it waits for a save. */
  intel: IntelParts | null
}

export interface TakenSave extends Held {
  /** The findings that this save settles, sent or not. */
  settles: IntelParts | null
}

/**
 * The rules of the editor: what is typed, what counts as saved, what a run may change. The findings of the service
 * on a text travel with that text: whoever brings a text back brings back its findings.
 */
export function useChapterText() {
  const text = ref('')
  const savedText = ref('')
  /** Findings that the next save sends with the text. */
  const pendingIntel = shallowRef<IntelParts | null>(null)
  /** An unsaved text that another one has taken the place of: it exists nowhere else. */
  const setAside = shallowRef<Held | null>(null)
  /** Open also over an empty text: an author who clears the page keeps it, and its undo. */
  const editorOpen = ref(false)
  const running = ref(false)

  const isUnsaved = computed(() => pendingIntel.value !== null || text.value !== savedText.value)
  const wordCount = computed(() => countWords(text.value))

  function put(next: string, intel: IntelParts | null) {
    text.value = withLineFeeds(next)
    pendingIntel.value = intel
    if (next) editorOpen.value = true
  }

  function load(stored: string | null | undefined) {
    put(readStoredText(stored), null)
    savedText.value = text.value
    editorOpen.value = text.value !== ''
  }

  /** Puts another text into the editor. */
  function replace({ text: next, intel }: Held) {
    if (text.value !== savedText.value && !isBlank(text.value))
      setAside.value = { text: text.value, intel: pendingIntel.value }
    put(next, intel)
  }

  /** Changes the text in the editor for the one set aside. */
  function takeBack() {
    const held = setAside.value
    setAside.value = null
    if (held) replace(held)
  }

  /** For a chapter that its author writes by hand from the start. */
  function clearForWriting() {
    text.value = ''
    editorOpen.value = false
  }

  function beginRun() {
    const before = {
      text: text.value,
      intel: pendingIntel.value,
      open: editorOpen.value,
      aside: setAside.value,
    }
    running.value = true
    replace({ text: '', intel: null })
    return {
      add: (piece: string) => void (text.value += piece),
      finish(final: string, intel: IntelParts) {
        running.value = false
        put(final, intel)
      },
      /**
       * What has arrived stays, unless nothing has or the run was to replace a text along some advice. True when it
       * stays.
       */
      fail({ replacing }: { replacing: boolean }): boolean {
        running.value = false
        const stays = !replacing && !isBlank(text.value)
        if (stays) put(text.value, null)
        else {
          put(before.text, before.intel)
          editorOpen.value = before.open
          setAside.value = before.aside
        }
        return stays
      },
    }
  }

  /** What a save sends now; null while a run has emptied the editor and nothing has arrived to take its place. */
  const takeForSave = (intel = pendingIntel.value): TakenSave | null =>
    running.value && isBlank(text.value) ? null : { text: text.value, intel, settles: pendingIntel.value }

  /** Findings that arrived while the save was under way wait for the next one. */
  function markSaved(taken: TakenSave) {
    savedText.value = taken.text
    if (pendingIntel.value === taken.settles) pendingIntel.value = null
  }

  return {
    text,
    savedText,
    pendingIntel,
    setAside,
    editorOpen,
    running,
    isUnsaved,
    wordCount,
    load,
    replace,
    takeBack,
    clearForWriting,
    beginRun,
    takeForSave,
    markSaved,
  }
}

export type ChapterText = ReturnType<typeof useChapterText>
