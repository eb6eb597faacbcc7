import { shallowRef } from 'vue'
import { resolveAssetUrl } from '@/shell/asset-url'

const extensions = ['png', 'jpg', 'jpeg', 'webp', 'gif']

const canLoad = (url: string) =>
  new Promise<boolean>((resolve) => {
    const picture = new Image()
    picture.onload = () => resolve(true)
    picture.onerror = () => resolve(false)
    picture.src = url
  })

async function findPicture(slide: number) {
  for (const extension of extensions) {
    const url = resolveAssetUrl(`/tips/comic_editor/${slide}.${extension}`)
    if (await canLoad(url)) return url
  }
  return ''
}

/** One for each slide, or none: they lie on the service, which alone knows their kind. */
export function useTutorialPictures(slides: number) {
  const pictures = shallowRef<string[]>([])
  let wasAsked = false

  async function loadPictures() {
    if (wasAsked) return
    wasAsked = true
    pictures.value = await Promise.all(Array.from({ length: slides }, (_, place) => findPicture(place + 1)))
  }

  return { pictures, loadPictures }
}
