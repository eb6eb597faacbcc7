import { promiseTimeout } from '@vueuse/core'
import { ref } from 'vue'
import { choosePictures, type PickedPictures, type ChoosePicturesOptions } from '@/platform/pictures'

/**
 * The page shows a note that explains what the photos are for. This pause lets the note appear before the system's
 * own dialog covers the page.
 */
const noteRenderingMs = 100

type PhotoChoice = (PickedPictures | { status: 'failed' }) & {
  hasUnreadableFiles?: boolean
}

async function chooseReadablePhotos(options: ChoosePicturesOptions): Promise<PhotoChoice> {
  const picked = await choosePictures(options).catch(() => ({ status: 'failed' as const }))
  if (picked.status !== 'picked') return picked
  const pictures = picked.pictures.filter(({ size }) => size)
  const hasUnreadableFiles = pictures.length < picked.pictures.length
  return pictures.length
    ? { status: 'picked', pictures, hasUnreadableFiles }
    : { status: 'failed', hasUnreadableFiles }
}

/**
 * Lets the user pick photos. Meanwhile `isPhotoNoteShown` is true, so that the page can explain what it needs the
 * photos for.
 */
export function usePhotoChoice(defaultOptions: ChoosePicturesOptions = {}) {
  const isPhotoNoteShown = ref(false)
  let newestChoice = 0
  let newestPicked = 0

  /**
   * The user can open the photo album again while the phone is still loading a photo. Only the newest photo counts:
   * resolves with null if a newer one was picked, or if the album was opened again by a double tap or on an iPhone, which
   * then forgets the earlier photo.
   */
  async function choosePhoto(options: ChoosePicturesOptions = {}): Promise<PhotoChoice | null> {
    const thisChoice = ++newestChoice
    isPhotoNoteShown.value = true
    await promiseTimeout(noteRenderingMs)
    if (thisChoice !== newestChoice) return null
    const picked = await chooseReadablePhotos({ ...defaultOptions, ...options })
    if (thisChoice === newestChoice) isPhotoNoteShown.value = false
    // On an iPhone, opening the album again cancels the earlier choice. The user has not cancelled anything then.
    const isReplaced = picked.status === 'cancelled' && thisChoice !== newestChoice
    if (isReplaced || thisChoice < newestPicked) return null
    if (picked.status === 'picked') newestPicked = thisChoice
    return picked
  }

  return { isPhotoNoteShown, choosePhoto }
}
