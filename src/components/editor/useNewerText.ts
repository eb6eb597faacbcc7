import { onScopeDispose } from 'vue'
import { isReplyLost } from '@/api/outcomes'
import { usePoll } from '@/composables/usePoll'
import { useStillWanted } from '@/composables/useStillWanted'
import { onHide, usePage } from '@/platform/page-hooks'
import { showConfirm } from '@/shell/dialogs'
import { checkBeforeSaves, countSaveEvents } from './save-in-order'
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
  { editorText, savedText, replacedTexts, isAiBusy, addFromOtherDevice, restoreText }: EditorText<Intel>,
  loadText: () => Promise<TextWithIntel<Intel> | null>,
) {
  const isWanted = useStillWanted()
  const { isPageVisible } = usePage()

  /**
   * The newer text, until the user is asked about it. `saveEventsBefore` is what `countSaveEvents` returned before this text
   * was loaded.
   */
  let found: { newerText: TextWithIntel<Intel>; saveEventsBefore: number } | undefined
  /** Whether the user has returned to the page, and the text could not be loaded since. */
  let isSearchDue = false
  async function findNewerText() {
    if (!isSearchDue) return
    const [wasAiBusy, saveEventsBefore] = [isAiBusy.value, countSaveEvents()]
    const loaded = await loadText().catch((failure) => {
      if (isReplyLost(failure)) throw failure
      return null
    })
    isSearchDue = false
    // While AI is writing, the service may return an unfinished text.
    if (!loaded || wasAiBusy || isAiBusy.value) return
    if (addFromOtherDevice(loaded)) found = { newerText: loaded, saveEventsBefore }
  }
  const { start: searchUntilReply, stop: stopSearch } = usePoll(findNewerText, {
    handleReply: () => true,
    intervalMs: retryPauseMs,
  })
  onHide(stopSearch)

  // Without a connection, users may tap 保存 until it works. That save replaces the text on the service, so if there is a
  // newer one, it is first added to `replacedTexts`.
  onScopeDispose(checkBeforeSaves(textKey, () => (isSearchDue ? findNewerText() : undefined)))

  return async function offerNewerText(): Promise<boolean> {
    isSearchDue = true
    const isSearchDone = (await searchUntilReply()) === 'done'
    // If the user has left the page in the meantime, they are asked when they return.
    if (!isSearchDone || !found || !isPageVisible.value) return false
    const { newerText, saveEventsBefore } = found
    found = undefined
    // The user may already have restored it from the history.
    if (!replacedTexts.value.includes(newerText)) return false
    const isAccepted = await showConfirm('云端有更新的正文，是否显示？\n不显示的话，仍可在“历史”中找到。', {
      confirmText: '显示',
      closesOnOutsideTap: false,
      isWanted: () => isWanted() && !isAiBusy.value,
    })
    if (!isAccepted || isAiBusy.value) return false
    restoreText(newerText)
    // If a save on this device has replaced the newer text since, it does not count as saved.
    if (countSaveEvents() === saveEventsBefore) savedText.value = editorText.value
    return true
  }
}
