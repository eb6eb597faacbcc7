import { Media } from '@capacitor-community/media'
import { Camera, CameraResultType, CameraSource } from '@capacitor/camera'
import { Directory, Filesystem } from '@capacitor/filesystem'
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

let endPreviousCall = () => {}

/**
 * On iPhones, the plugin only answers its newest call. If the user opens the album again while a photo is still
 * loading, the earlier call would never end, so it counts as cancelled.
 */
function endIfReplaced<Answer>(answer: Promise<Answer>): Promise<Answer> {
  if (platform === 'ios') endPreviousCall()
  const replacement = new Promise<never>((_, reject) => {
    endPreviousCall = () => reject(new Error('cancelled by a newer call'))
  })
  return Promise.race([answer, replacement])
}

/**
 * Returns the file of a photo that was taken with the camera. On Android, it is in a folder of the app that the phone
 * never empties. With `directory`, the plugin can delete it without asking the user for access to the phone's storage.
 */
const takenFile = (path: string) =>
  platform === 'android'
    ? { directory: Directory.External, path: path.replace(/^.*(?=Pictures\/)/, '') }
    : { path }

export async function pickOnPhone(source: 'album' | 'camera', count: number) {
  try {
    if (source === 'album') {
      const { photos } = await endIfReplaced(Camera.pickImages({ quality, limit: count }))
      return await Promise.all(photos.slice(0, count).map(readPhoto))
    }
    const resultType = CameraResultType.Uri
    const taken = Camera.getPhoto({ quality, resultType, source: CameraSource.Camera })
    const photo = await endIfReplaced(taken)
    const picture = await readPhoto(photo)
    if (photo.path) void Filesystem.deleteFile(takenFile(photo.path)).catch(() => {})
    return [picture]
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
