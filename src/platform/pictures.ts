import { nextTick } from 'vue'
import { addBackHandler } from './back'
import { downloadInBrowser, pickFiles } from './browser-files'
import { showActionSheet } from './dialogs'
import { download } from './http'
import { appBridge } from './app-bridge'
import { cropToJpeg } from './crop-to-jpeg'
import { createLocalFile, type LocalFile } from './local-file'
import { isJpeg } from './photo-metadata/jpeg'
import { textAt } from './photo-metadata/exif'
import { isWebp } from './photo-metadata/webp'
import { withoutMetadata } from './photo-metadata/without-metadata'
import { hasPhonePlugins } from './runtime'

export interface LocalPicture extends LocalFile {
  /** Width and height are 0 if the file cannot be shown as an image. */
  width: number
  height: number
}
export type PickedPictures =
  { status: 'picked'; pictures: LocalPicture[] } | { status: 'cancelled' } | { status: 'refused' }

export interface ChoosePicturesOptions {
  count?: number
  /** If missing, the user chooses between the album and the camera. */
  source?: 'album' | 'camera'
  /**
   * Called on phones before the album or the camera opens. Nothing is called when it closes, and the page is usable
   * again for seconds before the photos arrive: the phone may have to load them from the cloud, and large ones are
   * scaled down.
   */
  onOpen?: () => void
}

/** Returns the size at which a picture is displayed, after the rotation for which its EXIF data asks. */
export async function pictureSize(picture: string | Blob): Promise<{ width: number; height: number }> {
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

/** Photos are scaled down until their shorter side has this many pixels. */
const maxShorterSide = 1440

/**
 * Scales a large photo down. New phones take photos with 24 megapixels and more, which are larger than the service
 * accepts. Only the shorter side counts, so that the text of a long screenshot stays readable.
 */
async function scaledDown(photo: Blob): Promise<Blob> {
  const { width, height } = await pictureSize(photo)
  const scale = maxShorterSide / Math.min(width, height)
  if (scale >= 1) return photo
  const size = { width: Math.round(width * scale), height: Math.round(height * scale) }
  return cropToJpeg({ blob: photo, width }, { x: 0, y: 0, width, height }, size, 0.8)
}

async function pictureWithoutMetadata(file: Blob, name: string): Promise<LocalPicture> {
  const blob = await withoutMetadata(file)
  const size = await pictureSize(blob).catch(() => ({ width: 0, height: 0 }))
  return { ...createLocalFile(blob, name), ...size }
}

async function chooseSource() {
  const choice = await showActionSheet({ items: ['从相册选择', '拍照'] })
  return choice === null ? undefined : choice === 0 ? 'album' : 'camera'
}

export async function choosePictures(options: ChoosePicturesOptions = {}): Promise<PickedPictures> {
  if (appBridge.choosePictures) return appBridge.choosePictures(options)
  const { count = 1, source } = options
  let pictures: LocalPicture[]
  if (hasPhonePlugins) {
    const from = source ?? (await chooseSource())
    if (!from) return { status: 'cancelled' }
    options.onOpen?.()
    const { pickOnPhone } = await import('./phone-pictures')
    const picked = await pickOnPhone(from, count)
    if (typeof picked === 'string') return { status: picked }
    pictures = []
    // One after the other, because a decoded photo takes up to 200 MB of memory.
    for (const { blob, name } of picked)
      pictures.push(await pictureWithoutMetadata(await scaledDown(blob).catch(() => blob), name))
  } else {
    const capture = source === 'camera' ? { capture: 'environment' } : undefined
    const files = await pickFiles({ accept: 'image/*', multiple: count > 1, ...capture })
    pictures = await Promise.all(files.slice(0, count).map((file) => pictureWithoutMetadata(file, file.name)))
  }
  return pictures.length ? { status: 'picked', pictures } : { status: 'cancelled' }
}

/** Recognises the format by the first bytes, because files that a phone has downloaded have no type. */
async function extensionOf(picture: Blob) {
  const start = new Uint8Array(await picture.slice(0, 12).arrayBuffer())
  if (isJpeg(start)) return '.jpg'
  if (isWebp(start)) return '.webp'
  return textAt(start, 0, 3) === 'GIF' ? '.gif' : '.png'
}

/**
 * Endings of picture files. Anything else after a dot belongs to a title, such as `Dr.Lin`: an album does not show
 * files with such an ending.
 */
const pictureNamePattern = /\.(jpe?g|png|gif|webp|svg|heic|avif|bmp)$/i

/**
 * Saves a picture in the phone's album; browsers download it. Rejects if the picture cannot be loaded, or if the user
 * has denied access to the album.
 */
export async function savePicture(picture: Blob | string, name: string): Promise<void> {
  const blob = typeof picture === 'string' ? (await download({ url: picture })).blob : picture
  const fileName = pictureNamePattern.test(name) ? name : name + (await extensionOf(blob))
  if (hasPhonePlugins) await (await import('./phone-pictures')).saveToAlbum(blob, fileName)
  else downloadInBrowser(blob, fileName)
}

/** Stops the open preview from handling Back. */
let stopBack = () => {}

/** Shows pictures full screen, one at a time. Back closes them. */
export async function previewPictures(urls: string[], start = 0): Promise<void> {
  const opener = document.activeElement
  const { showImagePreview, introducePreview } = await import('./picture-preview')
  // After a double tap, two calls may have waited for the code. They show the same preview.
  stopBack()
  const preview = showImagePreview({
    images: urls,
    startPosition: start,
    teleport: '.app__view',
    closeable: true,
    // Back is handled by `addBackHandler` below instead.
    closeOnPopstate: false,
    onClose: () => {
      stopBack()
      if (opener instanceof HTMLElement) opener.focus({ preventScroll: true })
    },
  })
  stopBack = addBackHandler(() => {
    preview?.close()
    stopBack()
    return true
  })
  await nextTick()
  introducePreview()
}
