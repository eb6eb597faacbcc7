import { shallowRef } from 'vue'
import { callComicAction } from '../calls/comic-action'

/** Sample pictures of the line styles, by the name of the style. */
export function useStylePreviews() {
  const previews = shallowRef<Record<string, string>>({})
  let isRequested = false

  async function loadPreviews() {
    if (isRequested) return
    isRequested = true
    try {
      const reply = await callComicAction('frame_style_previews')
      previews.value = reply?.list ?? reply?.previews ?? {}
    } catch {
      // No message is shown, since the styles can also be chosen by their names. The sample pictures are loaded again
      // when the frame editor opens the next time.
      isRequested = false
    }
  }

  return { previews, loadPreviews }
}
