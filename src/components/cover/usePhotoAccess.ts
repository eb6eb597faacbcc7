import { promiseTimeout } from '@vueuse/core'
import { ref } from 'vue'
import { choosePictures, type PickedPictures, type PictureChoice } from '@/platform/pictures'

const untilNoteIsSeen = 100

/** The way to the user's photos. A note says what it is for while the system asks. */
export function usePhotoAccess(wanted: PictureChoice = {}) {
  const noteShown = ref(false)
  let newest = 0

  /** Null when the user has begun anew meanwhile. */
  async function choosePhoto(
    choice: PictureChoice = {},
  ): Promise<PickedPictures | { status: 'failed' } | null> {
    const own = ++newest
    noteShown.value = true
    await promiseTimeout(untilNoteIsSeen)
    if (own !== newest) return null
    const picked = await choosePictures({ ...wanted, ...choice }).catch(() => ({ status: 'failed' as const }))
    if (own !== newest) return null
    noteShown.value = false
    return picked
  }

  return { noteShown, choosePhoto }
}
