import type { ChatMessage, ChatUiSettings } from '@/api/records/chat'
import { resolveAssetUrl } from '@/shell/asset-url'
import { loadImage } from '@/view-modules/load-image'
import { layOut, imageWidth, pictureUrlOf } from './layout'
import { paintImage } from './paint-image'
import type { PaintTools } from './paint-tools'

export interface ExportImagePayload {
  character: { name: string; avatar: string }
  exportedAt: number
  settings: Pick<ChatUiSettings, 'font_scale'>
  wallpaper: string
  messages: readonly ChatMessage[]
}

async function loadPictures(addresses: string[]) {
  const uniqueAddresses = [...new Set(addresses)]
  const loaded = await Promise.all(uniqueAddresses.map((address) => loadImage(resolveAssetUrl(address))))
  return new Map(uniqueAddresses.map((address, index) => [address, loaded[index]]))
}

const pngOf = (canvas: HTMLCanvasElement) =>
  new Promise<Blob>((resolve, reject) =>
    canvas.toBlob((picture) => (picture ? resolve(picture) : reject(new Error('canvas:fail'))), 'image/png'),
  )

/** Frees the memory of the canvas at once. Otherwise phones keep it for long. */
function releaseCanvas(canvas: HTMLCanvasElement) {
  canvas.width = canvas.height = 0
}

/** Draws the messages on one long PNG image, or on several if there are too many for one. */
export async function drawTranscript(transcript: ExportImagePayload): Promise<Blob[]> {
  const { character, exportedAt, settings, wallpaper, messages } = transcript
  const messagePictures = messages.filter(({ type }) => type === 'image').map(pictureUrlOf)
  const [pictures] = await Promise.all([
    loadPictures([character.avatar, wallpaper, ...messagePictures]),
    document.fonts.ready.catch(() => {}),
  ])
  const canvas = document.createElement('canvas')
  const context = canvas.getContext('2d')!
  const tools: PaintTools = {
    context,
    character,
    pictureAt: (address) => pictures.get(address),
    textColour: (grey) => (pictures.get(wallpaper) ? '#1A1A1A' : grey),
  }
  const { scale, images } = layOut(messages, {
    fontScale: settings.font_scale || 1,
    widthOf(text, fontSize) {
      context.font = `${fontSize}px sans-serif`
      return context.measureText(text).width
    },
    sizeOf(address) {
      const picture = pictures.get(address)
      return picture && { width: picture.naturalWidth, height: picture.naturalHeight }
    },
  })

  const files: Blob[] = []
  for (const image of images) {
    canvas.width = Math.round(imageWidth * scale)
    canvas.height = Math.round(image.height * scale)
    context.scale(scale, scale)
    paintImage(tools, image, wallpaper, exportedAt)
    files.push(await pngOf(canvas))
  }
  releaseCanvas(canvas)
  return files
}
