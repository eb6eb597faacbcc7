import { isReplyLost } from '@/api/outcomes'
import { usePoll } from '@/composables/usePoll'
import { useStillWanted } from '@/composables/useStillWanted'
import { onHide, usePage } from '@/platform/page-hooks'
import { showConfirm } from '@/shell/dialogs'
import { isSaveRunning } from './save-in-order'
import type { EditorText, TextWithIntel } from './useEditorText'

/** The pause before the text is requested again if there is no connection, as in a tunnel. */
const retryPauseMs = 10_000

/**
 * Returns a function that loads the saved text again. Call it whenever the page is shown. If the user has saved a newer
 * text on another device, it asks whether to show that text. Otherwise the next save would replace it unnoticed. It
 * resolves with true if the editor shows the newer text now.
 *
 * `textKey` is the key that `saveInOrder` gets for the same text, such as `chapter:3`. `loadText` resolves with null if
 * the text is locked, because no save can replace it then.
 */
export function useNewerText<Intel>(
  textKey: string,
  { editorText, savedText, isAiBusy, addFromOtherDevice, restoreText }: EditorText<Intel>,
  loadText: () => Promise<TextWithIntel<Intel> | null>,
) {
  const isWanted = useStillWanted()
  const { isPageVisible } = usePage()
  const isTextChanging = () => isAiBusy.value || isSaveRunning(textKey)

  /** The text as the service has stored it. Null if the text is locked, or if the reply may be outdated. */
  let storedText: TextWithIntel<Intel> | null = null
  async function loadStoredText() {
    const [savedBefore, wasChanging] = [savedText.value, isTextChanging()]
    const loaded = await loadText().catch((failure) => {
      if (isReplyLost(failure)) throw failure
      return null
    })
    // If this device has saved the text in the meantime, the reply may contain the one before.
    const isOutdated = wasChanging || isTextChanging() || savedText.value !== savedBefore
    storedText = isOutdated ? null : loaded
  }
  const { start: loadUntilReply, stop: stopLoading } = usePoll(loadStoredText, {
    handleReply: () => true,
    intervalMs: retryPauseMs,
  })
  onHide(stopLoading)

  return async function offerNewerText(): Promise<boolean> {
    const isLoaded = (await loadUntilReply()) === 'done'
    // If the user has opened another page in the meantime, the text is loaded again when they return to this one.
    if (!isLoaded || !storedText || !isPageVisible.value || !addFromOtherDevice(storedText)) return false
    const newerText = storedText
    const isAccepted = await showConfirm('云端有更新的正文，是否显示？\n不显示的话，仍可在“历史”中找到。', {
      confirmText: '显示',
      closesOnOutsideTap: false,
      isWanted,
    })
    if (!isAccepted || isTextChanging()) return false
    restoreText(newerText)
    savedText.value = editorText.value
    return true
  }
}
