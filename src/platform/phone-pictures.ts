import { Media } from '@capacitor-community/media'
import { Camera, CameraResultType, CameraSource } from '@capacitor/camera'
import { isAccessRefused } from './access'
import { writeTemporaryFile, safeFileName } from './phone-files'
import { platform } from './runtime'

const quality = 85
const albumName = 'Quillmere'

/**
 * Reads a photo that the user has picked. Returns an empty file if it cannot be read, so that the other photos are
 * not lost.
 */
async function readPhoto({ webPath, format }: { webPath?: string; format: string }) {
  const blob = await fetch(webPath!)
    .then((file) => file.blob())
    .catch(() => new Blob())
  return { blob, name: `picture-${Date.now()}.${format}` }
}

/** The plugin's errors have no codes. Only their text shows whether the user has cancelled or denied access. */
function failureStatus(error: unknown) {
  if (/cancel/i.test(String((error as Error)?.message))) return 'cancelled'
  if (isAccessRefused(error)) return 'refused'
  throw error
}

export async function pickOnPhone(source: 'album' | 'camera', count: number) {
  try {
    if (source === 'album') {
      const { photos } = await Camera.pickImages({ quality, limit: count })
      return await Promise.all(photos.slice(0, count).map(readPhoto))
    }
    const resultType = CameraResultType.Uri
    return [await readPhoto(await Camera.getPhoto({ quality, resultType, source: CameraSource.Camera }))]
  } catch (error) {
    return failureStatus(error)
  }
}

export async function saveToAlbum(blob: Blob, name: string) {
  const path = await writeTemporaryFile(blob, name)
  if (platform === 'ios') return void (await Media.savePhoto({ path }))
  const albums = await Media.getAlbumsPath()
  // `createAlbum` rejects if the album exists already.
  await Media.createAlbum({ name: albumName }).catch(() => {})
  const fileName = safeFileName(name.replace(/\.\w+$/, ''), `-${Date.now()}`)
  await Media.savePhoto({ path, albumIdentifier: `${albums.path}/${albumName}`, fileName })
}
