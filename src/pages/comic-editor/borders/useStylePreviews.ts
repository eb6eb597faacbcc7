import { shallowRef } from 'vue'
import { callComicAction } from '../calls/comic-action'

/** What the service's lines look like, by their style. */
export function useStylePreviews() {
  const previews = shallowRef<Record<string, string>>({})
  let isLoaded = false

  async function loadPreviews() {
    if (isLoaded) return
    isLoaded = true
    try {
      const reply = await callComicAction('frame_style_previews')
      previews.value = reply?.list ?? reply?.previews ?? {}
    } catch {
      // The styles have names, too. The next opening asks again.
      isLoaded = false
    }
  }

  return { previews, loadPreviews }
}
