import { computed, ref, shallowRef } from 'vue'
import { isOutcomeUnknown } from '@/api/outcomes'
import type { ApiError, ApiReply } from '@/api/records/reply'
import { withLineFeeds } from '@/components/prose-field/line-feeds'
import { normalizeChapterText } from './normalize-chapter-text'

/** Returns the length of a text without white space. In Chinese, each written character counts as a word. */
export const countWords = (text: string) => text.replace(/\s/g, '').length

const isBlank = (text: string) => !text.trim()

/** Returns a text without what may change when it is saved and loaded again: white space and asterisks. */
const wordsIn = (text: string) => normalizeChapterText(text).replace(/\s/g, '')

/** A text, with the story details that AI has found in it ("intel"), such as new characters and plot lines. */
export interface TextWithIntel<Intel> {
  text: string
  /** Story details that are saved together with this text. */
  intel: Intel | null
  /**
   * Story details from a "sync": the user pays AI to look for new characters and plot lines in the text. To save
   * these details, pass them to `dataToSave`.
   */
  synced?: Intel | null
}

interface DataToSave<Intel> extends TextWithIntel<Intel> {
  /**
   * The value of `pendingIntel` (story details that AI has found) when the save began. AI may find new details before
   * the save has ended. `markSaved` then sees that the value has changed, and keeps the new details.
   */
  writingIntelAtSave: Intel | null
}

const maxReplacedTexts = 5

/** The value of `savedText` while it is unknown which text the service has saved. The editor never contains it. */
const unknownText = '\0'

/**
 * The text of an editor: what the user types, what is saved, and what AI changes.
 *
 * In a "run", AI writes the text anew. In a "sync", AI only analyses the text and returns story details, such as new
 * characters. These details belong to the text: if an earlier text is restored, its details return with it.
 * `hasIntel` tells whether the result of a sync contains anything worth saving.
 */
export function useEditorText<Intel = object>(hasIntel: (found: Intel) => boolean = () => true) {
  const editorText = ref('')
  const savedText = ref('')
  /** Story details found by AI, such as new characters, which the next save sends with the text. */
  const pendingIntel = shallowRef<Intel | null>(null)
  const syncedIntel = shallowRef<Intel | null>(null)
  /**
   * Earlier texts of the editor that the user can restore, the latest first. Once a new text is saved, this list may
   * hold the only copy of them.
   */
  const replacedTexts = shallowRef<TextWithIntel<Intel>[]>([])
  /**
   * Whether the text field is shown. It stays open if the user deletes the whole text, so that this can be undone.
   */
  const editorOpen = ref(false)
  /**
   * What AI is doing with the text. `confirming`: the user is still being asked about the price. `writing`: AI writes a
   * new text. `analysing`: AI analyses the text without changing it.
   */
  const aiActivity = ref<'confirming' | 'writing' | 'analysing'>()
  /**
   * True from the question about the price until AI has finished. During this time nothing else may replace the text.
   */
  const isAiBusy = computed(() => aiActivity.value !== undefined)
  /**
   * Increases whenever the whole text is replaced. Used as the `key` of the text field, so that a new field is
   * created: long texts need another kind of field than short ones.
   */
  const replacementCount = ref(0)
  /**
   * The last text that AI has written, or that the user has restored from the history. The history contains this
   * text, so the device need not keep a copy when another text replaces it.
   */
  let generatedText = ''
  /**
   * The texts that this editor has loaded, saved, restored or tried to save, as `wordsIn` returns them. The service may have
   * stored any of them, so they do not come from another device.
   */
  const knownTexts = new Set<string>()
  const rememberText = (text: string) => void knownTexts.add(wordsIn(text))
  /** True if the service was asked to restore a version from the history, until the editor knows its text. */
  let isVersionUnknown = false

  const hasUnsavedChanges = computed(
    () => pendingIntel.value !== null || editorText.value !== savedText.value,
  )
  /**
   * Whether a "sync" has found story details that are not saved yet. In a sync, the user pays AI to analyse the text.
   */
  const hasUnsavedSync = computed(() => syncedIntel.value !== null && hasIntel(syncedIntel.value))
  const wordCount = computed(() => countWords(editorText.value))

  const currentText = (): TextWithIntel<Intel> => ({
    text: editorText.value,
    intel: pendingIntel.value,
    synced: hasUnsavedSync.value ? syncedIntel.value : null,
  })

  /**
   * Changes the text as if the user had typed it, for example for the writing assistant. Unsaved story details that
   * AI has found in the text, such as new characters, are kept.
   */
  function typeText(text: string) {
    editorText.value = withLineFeeds(text)
    editorOpen.value = true
  }

  function replaceText({ text, intel, synced }: TextWithIntel<Intel>) {
    editorText.value = withLineFeeds(text)
    replacementCount.value++
    pendingIntel.value = intel
    // The editor may have shown this text before, for example if it comes from the history. `replacedTexts` may then
    // hold unsaved story details for it. The user has paid AI to find them, so use them again.
    const sameText = replacedTexts.value.find((held) => held.text === editorText.value)
    syncedIntel.value = synced ?? sameText?.synced ?? null
    if (text) editorOpen.value = true
  }

  function replaceWithGenerated(text: string, intel: Intel | null) {
    replaceText({ text, intel })
    generatedText = editorText.value
  }

  function setSavedText(stored: string | null | undefined, intel: Intel | null = null) {
    replaceText({ text: stored ?? '', intel })
    savedText.value = editorText.value
    rememberText(savedText.value)
    editorOpen.value = editorText.value !== ''
  }

  /**
   * Call this when the saved text was loaded again. If it is new to this device, it was saved on another one. It is then
   * added to `replacedTexts`, because the next save on this device replaces it. Returns whether this is the case.
   *
   * `savedText` stays as it is, so that a user who has typed nothing can keep the older text and leave without a question
   * about unsaved changes. If they chose to save then, the older text would replace the newer one.
   */
  function addFromOtherDevice(stored: TextWithIntel<Intel>): boolean {
    const shownTexts = [editorText.value, generatedText, ...replacedTexts.value.map(({ text }) => text)]
    const isKnown = [...knownTexts, ...shownTexts.map(wordsIn)].includes(wordsIn(stored.text))
    if (isKnown || isVersionUnknown || isBlank(stored.text)) return false
    rememberText(stored.text)
    setReplacedTexts([stored, ...replacedTexts.value])
    return true
  }

  function setReplacedTexts(texts: TextWithIntel<Intel>[]) {
    const isFirst = ({ text }: TextWithIntel<Intel>, index: number) =>
      texts.findIndex((other) => other.text === text) === index
    replacedTexts.value = texts.filter(isFirst).slice(0, maxReplacedTexts)
  }

  /**
   * Adds the text in the editor to `replacedTexts`, so that the user can restore it later. Returns false if this is
   * not necessary, because the text is empty or can be restored from the history.
   */
  function keepAsReplaced(): boolean {
    const { text, synced } = currentText()
    if (isBlank(text) || (text === generatedText && !synced)) return false
    setReplacedTexts([currentText(), ...replacedTexts.value])
    return true
  }

  /** Puts a replaced text or a draft into the editor. The text that was there is added to `replacedTexts`. */
  function restoreText(olderText: TextWithIntel<Intel>) {
    rememberText(olderText.text)
    replacedTexts.value = replacedTexts.value.filter((other) => other !== olderText)
    keepAsReplaced()
    replaceText(olderText)
  }

  function restoreFromHistory(text: string, intel: Intel | null = null) {
    keepAsReplaced()
    replaceWithGenerated(text, intel)
  }

  /**
   * Puts a version from the history into the editor. Call this if the service has already made it the current text:
   * it then counts as saved.
   */
  function restoreStoredVersion(version: string) {
    restoreFromHistory(version)
    savedText.value = editorText.value
    rememberText(savedText.value)
    isVersionUnknown = false
  }

  /**
   * Call this before the service restores a version from the history. The version replaces the text that the service
   * has saved. The text in the editor may then exist only on the device, so it counts as unsaved. It is also added to
   * `replacedTexts`: if the reply is lost, the user may leave without saving, since they have typed nothing.
   *
   * If the service refuses to restore the version, call the returned function: it undoes both.
   */
  function treatAsUnsaved() {
    const [stored, earlierTexts] = [savedText.value, replacedTexts.value]
    const wasVersionUnknown = isVersionUnknown
    keepAsReplaced()
    const textsDuringRequest = replacedTexts.value
    savedText.value = ''
    isVersionUnknown = true
    return () => {
      savedText.value = stored
      isVersionUnknown = wasVersionUnknown
      if (replacedTexts.value === textsDuringRequest) replacedTexts.value = earlierTexts
    }
  }

  /**
   * Empties the editor and closes its text field. The page then lets the user choose again between writing and AI.
   */
  function clearAndClose() {
    keepAsReplaced()
    editorText.value = ''
    editorOpen.value = false
  }

  function beginRun() {
    const previousState = {
      text: currentText(),
      isEditorOpen: editorOpen.value,
      replacedTexts: replacedTexts.value,
    }
    aiActivity.value = 'confirming'
    let hasReplacedText = false
    return {
      hasReplacedText: () => hasReplacedText,
      /**
       * Call this when the user has accepted the price. Empties the editor for the new text, and keeps the old one
       * among the replaced texts.
       */
      clearForNewText() {
        aiActivity.value = 'writing'
        hasReplacedText = keepAsReplaced()
        replaceText({ text: '', intel: null })
      },
      /** Adds a piece of the new text. With `isWhole`, the piece replaces everything before it. */
      add(piece: string, isWhole = false) {
        editorText.value = isWhole ? piece : editorText.value + piece
      },
      finish(text: string, intel: Intel | null = null) {
        aiActivity.value = undefined
        replaceWithGenerated(text, intel)
      },
      /**
       * Call this if AI stops before the text is complete. Returns true if the part that has arrived stays in the
       * editor. If nothing has arrived, or if `restoresOldText` is set, the editor shows the old text again.
       */
      fail({ restoresOldText }: { restoresOldText: boolean }): boolean {
        const hasStartedWriting = aiActivity.value === 'writing'
        aiActivity.value = undefined
        if (!hasStartedWriting) return false
        const stays = !restoresOldText && !isBlank(editorText.value)
        if (stays) replaceText({ text: editorText.value, intel: null })
        else {
          replaceText(previousState.text)
          editorOpen.value = previousState.isEditorOpen
          replacedTexts.value = previousState.replacedTexts
        }
        return stays
      },
    }
  }

  /**
   * Returns the text to save, and the story details that AI has found in it. Returns null while AI has emptied the
   * editor and no new text has arrived.
   */
  function dataToSave(intel = pendingIntel.value): DataToSave<Intel> | null {
    if (isAiBusy.value && isBlank(editorText.value)) return null
    rememberText(editorText.value)
    return { text: editorText.value, intel, writingIntelAtSave: pendingIntel.value }
  }

  /**
   * Call this when the service has saved the text. If AI has found new story details after the save began, they were
   * not sent. They stay unsaved until the next save.
   */
  function markSaved({ text, intel: sentIntel, writingIntelAtSave }: DataToSave<Intel>) {
    savedText.value = text
    isVersionUnknown = false
    if (pendingIntel.value === writingIntelAtSave) pendingIntel.value = null
    if (syncedIntel.value === sentIntel) syncedIntel.value = null
    replacedTexts.value = replacedTexts.value.map((held) =>
      held.synced === sentIntel ? { ...held, synced: null } : held,
    )
  }

  /**
   * Call this if a save has failed. The service may have saved the text all the same, if only its reply was lost. So
   * the text that was saved before no longer counts as saved, in case the user returns to it. If the service has
   * refused the save, that text is still saved.
   */
  function markSaveFailed({ text }: DataToSave<Intel>, failure: ApiReply | ApiError) {
    if (isOutcomeUnknown(failure) && text !== savedText.value) savedText.value = unknownText
  }

  return {
    editorText,
    savedText,
    pendingIntel,
    syncedIntel,
    replacedTexts,
    editorOpen,
    aiActivity,
    isAiBusy,
    replacementCount,
    hasUnsavedChanges,
    hasUnsavedSync,
    wordCount,
    currentText,
    setSavedText,
    addFromOtherDevice,
    typeText,
    setReplacedTexts,
    restoreText,
    restoreFromHistory,
    restoreStoredVersion,
    treatAsUnsaved,
    clearAndClose,
    beginRun,
    dataToSave,
    markSaved,
    markSaveFailed,
  }
}

export type EditorText<Intel = any> = ReturnType<typeof useEditorText<Intel>>
