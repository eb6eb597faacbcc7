import { shallowRef } from 'vue'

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
    const url = `/tips/comic_editor/${slide}.${extension}`
    if (await canLoad(url)) return url
  }
  return ''
}

/** One for each slide, or none. They come with the app, whatever kind each is. */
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
