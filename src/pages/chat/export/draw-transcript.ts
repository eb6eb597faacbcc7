import type { ChatMessage, ChatUiSettings } from '@/api/records/chat'
import { resolveAssetUrl } from '@/shell/asset-url'
import { loadPicture } from '@/view-modules/load-picture'
import { layOut, pageWidth, pictureOf } from './layout'
import { paintPart } from './paint-part'
import type { Pen } from './pen'

export interface ExportImagePayload {
  character: { name: string; avatar: string }
  exportedAt: number
  theme: Pick<ChatUiSettings, 'font_scale'>
  /** Behind everything; empty without one. */
  wallpaper: string
  /** In the order in which they are drawn. */
  messages: readonly ChatMessage[]
}

async function loadPictures(addresses: string[]) {
  const wanted = [...new Set(addresses)]
  const loaded = await Promise.all(wanted.map((address) => loadPicture(resolveAssetUrl(address))))
  return new Map(wanted.map((address, place) => [address, loaded[place]]))
}

const pngOf = (canvas: HTMLCanvasElement) =>
  new Promise<Blob>((resolve, reject) =>
    canvas.toBlob((picture) => (picture ? resolve(picture) : reject(new Error('canvas:fail'))), 'image/png'),
  )

/** The messages as one long picture, or as several where they are very many: PNG, the first one first. */
export async function drawTranscript(payload: ExportImagePayload): Promise<Blob[]> {
  const { character, exportedAt, theme, wallpaper, messages } = payload
  const shown = messages.filter(({ type }) => type === 'image').map(pictureOf)
  const [pictures] = await Promise.all([
    loadPictures([character.avatar, wallpaper, ...shown]),
    document.fonts.ready.catch(() => {}),
  ])
  const canvas = document.createElement('canvas')
  const context = canvas.getContext('2d')!
  const pen: Pen = {
    context,
    character,
    pictureAt: (address) => pictures.get(address),
    onPage: (quiet) => (pictures.get(wallpaper) ? '#1A1A1A' : quiet),
  }
  const { scale, parts } = layOut(messages, {
    fontScale: theme.font_scale || 1,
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
  for (const part of parts) {
    canvas.width = Math.round(pageWidth * scale)
    canvas.height = Math.round(part.height * scale)
    context.scale(scale, scale)
    paintPart(pen, part, wallpaper, exportedAt)
    files.push(await pngOf(canvas))
  }
  // Phones keep the memory of a canvas for long.
  canvas.width = canvas.height = 0
  return files
}
