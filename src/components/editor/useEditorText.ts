import { computed, ref, shallowRef } from 'vue'
import { withLineFeeds } from '@/components/prose-field/line-feeds'

/** Characters that count as words: everything but white space. */
export const countWords = (text: string) => text.replace(/\s/g, '').length

const isBlank = (text: string) => !text.trim()

export interface TextWithIntel<Intel> {
  text: string
  /** What the service found in this very text, if it waits for a save. */
  intel: Intel | null
  /** What a sync found there. It was paid for, and goes only along with a save that asks for it. */
  synced?: Intel | null
}

interface TakenSave<Intel> extends TextWithIntel<Intel> {
  /** The findings that this save settles, sent or not. */
  settles: Intel | null
}

const mostSetAside = 5

/**
 * The rules of the editor: what is typed, what counts as saved, what a run may change. The findings of the service
 * on a text travel with that text: whoever brings a text back brings back its findings. Only chapters have any.
 * Those of a sync that are not `isFilled` stay nowhere.
 */
export function useEditorText<Intel = object>(isFilled: (found: Intel) => boolean = () => true) {
  const editorText = ref('')
  const savedText = ref('')
  /** Findings that the next save sends with the text. */
  const pendingIntel = shallowRef<Intel | null>(null)
  const syncedIntel = shallowRef<Intel | null>(null)
  /** Texts that another one has taken the place of, newest first. A save may leave them nowhere else. */
  const replacedTexts = shallowRef<TextWithIntel<Intel>[]>([])
  /** Open also over an empty text: an author who clears the page keeps it, and its undo. */
  const editorOpen = ref(false)
  /** A run that is being priced, or that writes or reads the text. */
  const activity = ref<'priced' | 'writing' | 'reading'>()
  /** Nothing else may change the text. */
  const generating = computed(() => activity.value !== undefined)
  /** Changes with every text that takes the place of another: each gets a field made for its length. */
  const edition = ref(0)
  /** The last text that the service brought. Untouched, it can be had again from the history. */
  let generated = ''

  const hasUnsavedChanges = computed(
    () => pendingIntel.value !== null || editorText.value !== savedText.value,
  )
  /** Paid for, and nowhere else yet. */
  const hasUnsavedIntel = computed(() => syncedIntel.value !== null && isFilled(syncedIntel.value))
  const wordCount = computed(() => countWords(editorText.value))

  const current = (): TextWithIntel<Intel> => ({
    text: editorText.value,
    intel: pendingIntel.value,
    synced: hasUnsavedIntel.value ? syncedIntel.value : null,
  })

  /**
   * The text as something else than the keyboard has changed it, the writing assistant for one: it counts as typed, and
   * findings that wait for a save go on waiting.
   */
  function write(text: string) {
    editorText.value = withLineFeeds(text)
    editorOpen.value = true
  }

  function put({ text, intel, synced }: TextWithIntel<Intel>) {
    editorText.value = withLineFeeds(text)
    edition.value++
    pendingIntel.value = intel
    // The same text may come back another way than it went.
    const same = replacedTexts.value.find((held) => held.text === editorText.value)
    syncedIntel.value = synced ?? same?.synced ?? null
    if (text) editorOpen.value = true
  }

  function putGenerated(text: string, intel: Intel | null) {
    put({ text, intel })
    generated = editorText.value
  }

  function load(stored: string | null | undefined, intel: Intel | null = null) {
    put({ text: stored ?? '', intel })
    savedText.value = editorText.value
    editorOpen.value = editorText.value !== ''
  }

  /** None twice. */
  function keepAside(texts: TextWithIntel<Intel>[]) {
    const isFirst = ({ text }: TextWithIntel<Intel>, place: number) =>
      texts.findIndex((other) => other.text === text) === place
    replacedTexts.value = texts.filter(isFirst).slice(0, mostSetAside)
  }

  /** True when there was something to lose. */
  function setCurrentAside(): boolean {
    const { text, synced } = current()
    if (isBlank(text) || (text === generated && !synced)) return false
    keepAside([current(), ...replacedTexts.value])
    return true
  }

  /** Changes the text in the editor for one that was set aside. */
  function restoreText(held: TextWithIntel<Intel>) {
    replacedTexts.value = replacedTexts.value.filter((other) => other !== held)
    setCurrentAside()
    put(held)
  }

  function restoreVersion(text: string, intel: Intel | null = null) {
    setCurrentAside()
    putGenerated(text, intel)
  }

  /** The service itself has put this version in the place of the stored text. */
  function restoreStoredVersion(version: string) {
    restoreVersion(version)
    savedText.value = editorText.value
  }

  /**
   * The service is asked to put a version in the place of the stored text, which may then be nowhere but here. Returns
   * what to call when it has refused.
   */
  function treatAsUnsaved() {
    const stored = savedText.value
    savedText.value = ''
    return () => void (savedText.value = stored)
  }

  /** For a text that its author writes by hand from the start. */
  function clearForWriting() {
    setCurrentAside()
    editorText.value = ''
    editorOpen.value = false
  }

  function beginRun() {
    const before = {
      held: current(),
      open: editorOpen.value,
      aside: replacedTexts.value,
    }
    activity.value = 'priced'
    let hasReplacedText = false
    return {
      hasReplacedText: () => hasReplacedText,
      /** The run has been paid for: its text takes the place of the old one. */
      startWriting() {
        activity.value = 'writing'
        hasReplacedText = setCurrentAside()
        put({ text: '', intel: null })
      },
      /** A piece that `isWhole` is all of the text so far. */
      add(piece: string, isWhole = false) {
        editorText.value = isWhole ? piece : editorText.value + piece
      },
      finish(text: string, intel: Intel | null = null) {
        activity.value = undefined
        putGenerated(text, intel)
      },
      /**
       * What has arrived stays, unless nothing has or the run was to replace a text along some advice. True when it
       * stays.
       */
      fail({ replacing }: { replacing: boolean }): boolean {
        const isSent = activity.value === 'writing'
        activity.value = undefined
        if (!isSent) return false
        const stays = !replacing && !isBlank(editorText.value)
        if (stays) put({ text: editorText.value, intel: null })
        else {
          put(before.held)
          editorOpen.value = before.open
          replacedTexts.value = before.aside
        }
        return stays
      },
    }
  }

  /** What a save sends now; null while a run has emptied the editor and nothing has arrived to take its place. */
  const textToSave = (intel = pendingIntel.value): TakenSave<Intel> | null =>
    generating.value && isBlank(editorText.value)
      ? null
      : { text: editorText.value, intel, settles: pendingIntel.value }

  /** Findings that arrived while the save was under way wait for the next one. */
  function markSaved({ text, intel: sent, settles }: TakenSave<Intel>) {
    savedText.value = text
    if (pendingIntel.value === settles) pendingIntel.value = null
    if (syncedIntel.value === sent) syncedIntel.value = null
    replacedTexts.value = replacedTexts.value.map((held) =>
      held.synced === sent ? { ...held, synced: null } : held,
    )
  }

  return {
    editorText,
    savedText,
    pendingIntel,
    syncedIntel,
    replacedTexts,
    editorOpen,
    activity,
    generating,
    edition,
    hasUnsavedChanges,
    hasUnsavedIntel,
    wordCount,
    current,
    load,
    write,
    keepAside,
    restoreText,
    restoreVersion,
    restoreStoredVersion,
    treatAsUnsaved,
    clearForWriting,
    beginRun,
    textToSave,
    markSaved,
  }
}

export type EditorText<Intel = any> = ReturnType<typeof useEditorText<Intel>>
