import { shallowRef } from 'vue'

const extensions = ['png', 'jpg', 'jpeg', 'webp', 'gif']

const canLoad = (url: string) =>
  new Promise<boolean>((resolve) => {
    const picture = new Image()
    picture.onload = () => resolve(true)
    picture.onerror = () => resolve(false)
    picture.src = url
  })

async function findPictureUrl(slide: number) {
  for (const extension of extensions) {
    const url = `/tips/comic_editor/${slide}.${extension}`
    if (await canLoad(url)) return url
  }
  return ''
}

/**
 * Finds the pictures of the tutorial in `public/tips/comic_editor`. Each may be replaced by a picture of another file
 * type, so all usual types are tried. A missing picture becomes an empty text.
 */
export function useTutorialPictures(slideCount: number) {
  const pictureUrls = shallowRef<string[]>([])
  let hasStartedLoading = false

  async function loadPictures() {
    if (hasStartedLoading) return
    hasStartedLoading = true
    pictureUrls.value = await Promise.all(
      Array.from({ length: slideCount }, (_, index) => findPictureUrl(index + 1)),
    )
  }

  return { pictureUrls, loadPictures }
}
