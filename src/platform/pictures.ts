import { addBackLayer } from './back'
import { downloadInBrowser, pickFiles } from './browser-files'
import { showActionSheet } from './dialogs'
import { download } from './http'
import { appBridge } from './app-bridge'
import { localFile, type LocalFile } from './local-file'
import { isJpeg } from './photo-metadata/jpeg'
import { textAt } from './photo-metadata/turn'
import { isWebp } from './photo-metadata/webp'
import { withoutMetadata } from './photo-metadata/without-metadata'
import { native } from './runtime'

export interface LocalPicture extends LocalFile {
  /** Both are 0 for a file that cannot be shown. */
  width: number
  height: number
}
export type PickedPictures =
  { status: 'picked'; pictures: LocalPicture[] } | { status: 'cancelled' } | { status: 'refused' }

export interface ChoosePicturesOptions {
  count?: number
  /** The user is asked when it is absent. */
  source?: 'album' | 'camera'
}

/** The size as drawn, with the turn that a camera noted in the file. Reads no more than that. */
export async function pictureInfo(picture: string | Blob): Promise<{ width: number; height: number }> {
  const url = typeof picture === 'string' ? picture : URL.createObjectURL(picture)
  try {
    const image = new Image()
    await new Promise((resolve, reject) => {
      image.onload = resolve
      image.onerror = () => reject(new Error('No picture'))
      image.src = url
    })
    return { width: image.naturalWidth, height: image.naturalHeight }
  } finally {
    if (url !== picture) URL.revokeObjectURL(url)
  }
}

async function localPicture(file: Blob, name: string): Promise<LocalPicture> {
  const blob = await withoutMetadata(file)
  const size = await pictureInfo(blob).catch(() => ({ width: 0, height: 0 }))
  return { ...localFile(blob, name), ...size }
}

async function askSource() {
  const choice = await showActionSheet({ items: ['从相册选择', '拍照'] })
  return choice === null ? undefined : choice === 0 ? 'album' : 'camera'
}

export async function choosePictures(choice: ChoosePicturesOptions = {}): Promise<PickedPictures> {
  if (appBridge.choosePictures) return appBridge.choosePictures(choice)
  const { count = 1, source } = choice
  let pictures: LocalPicture[]
  if (native) {
    const from = source ?? (await askSource())
    if (!from) return { status: 'cancelled' }
    const { pickOnPhone } = await import('./phone-pictures')
    const picked = await pickOnPhone(from, count)
    if (typeof picked === 'string') return { status: picked }
    pictures = await Promise.all(picked.map(({ blob, name }) => localPicture(blob, name)))
  } else {
    const capture = source === 'camera' ? { capture: 'environment' } : undefined
    const files = await pickFiles({ accept: 'image/*', multiple: count > 1, ...capture })
    pictures = await Promise.all(files.slice(0, count).map((file) => localPicture(file, file.name)))
  }
  return pictures.length ? { status: 'picked', pictures } : { status: 'cancelled' }
}

/** By its first bytes: what a phone has downloaded comes without a type. */
async function endingOf(picture: Blob) {
  const start = new Uint8Array(await picture.slice(0, 12).arrayBuffer())
  if (isJpeg(start)) return '.jpg'
  if (isWebp(start)) return '.webp'
  return textAt(start, 0, 3) === 'GIF' ? '.gif' : '.png'
}

/** Into the phone's album. Rejects when the picture cannot be read or the album is closed to the app. */
export async function savePicture(picture: Blob | string, name: string): Promise<void> {
  const blob = typeof picture === 'string' ? (await download({ url: picture })).blob : picture
  const fileName = /\.[a-z]{3,4}$/i.test(name) ? name : name + (await endingOf(blob))
  if (native) await (await import('./phone-pictures')).saveToAlbum(blob, fileName)
  else downloadInBrowser(blob, fileName)
}

/** Shows pictures one by one over the whole screen. Back closes them. */
export async function previewPictures(urls: string[], start = 0): Promise<void> {
  const { showImagePreview } = await import('./picture-preview')
  const preview = showImagePreview({
    images: urls,
    startPosition: start,
    teleport: '.app__view',
    closeable: true,
    // Back is asked by the app itself.
    closeOnPopstate: false,
    onClose: () => stopBack(),
  })
  const stopBack = addBackLayer(() => {
    preview?.close()
    stopBack()
    return true
  })
}
