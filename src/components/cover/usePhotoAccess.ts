import { promiseTimeout } from '@vueuse/core'
import { ref } from 'vue'
import { choosePictures, type PickedPictures, type ChoosePicturesOptions } from '@/platform/pictures'

const untilNoteIsSeen = 100

type Chosen = (PickedPictures | { status: 'failed' }) & {
  /** Some could not be read. */
  hasGaps?: boolean
}

async function choose(choice: ChoosePicturesOptions): Promise<Chosen> {
  const picked = await choosePictures(choice).catch(() => ({ status: 'failed' as const }))
  if (picked.status !== 'picked') return picked
  const pictures = picked.pictures.filter(({ size }) => size)
  const hasGaps = pictures.length < picked.pictures.length
  return pictures.length ? { status: 'picked', pictures, hasGaps } : { status: 'failed', hasGaps }
}

/** The way to the user's photos. A note says what it is for while the system asks. */
export function usePhotoAccess(wanted: ChoosePicturesOptions = {}) {
  const noteShown = ref(false)
  let newest = 0

  /** Null when the user has begun anew meanwhile. */
  async function choosePhoto(choice: ChoosePicturesOptions = {}): Promise<Chosen | null> {
    const own = ++newest
    noteShown.value = true
    await promiseTimeout(untilNoteIsSeen)
    if (own !== newest) return null
    const picked = await choose({ ...wanted, ...choice })
    if (own !== newest) return null
    noteShown.value = false
    return picked
  }

  return { noteShown, choosePhoto }
}
