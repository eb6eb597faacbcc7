import { Media } from '@capacitor-community/media'
import { Camera, CameraResultType, CameraSource } from '@capacitor/camera'
import { isAccessRefused } from './access'
import { lendFile, safeFileName } from './phone-files'
import { platform } from './runtime'

const quality = 85
const album = 'Quillmere'

/** Empty when it cannot be read: others that were chosen with it can. */
async function read({ webPath, format }: { webPath?: string; format: string }) {
  const blob = await fetch(webPath!)
    .then((file) => file.blob())
    .catch(() => new Blob())
  return { blob, name: `picture-${Date.now()}.${format}` }
}

/** The plugin tells how it ended by its message only. */
function outcome(error: unknown) {
  if (/cancel/i.test(String((error as Error)?.message))) return 'cancelled'
  if (isAccessRefused(error)) return 'refused'
  throw error
}

export async function pickOnPhone(source: 'album' | 'camera', count: number) {
  try {
    if (source === 'album') {
      const { photos } = await Camera.pickImages({ quality, limit: count })
      return await Promise.all(photos.slice(0, count).map(read))
    }
    const resultType = CameraResultType.Uri
    return [await read(await Camera.getPhoto({ quality, resultType, source: CameraSource.Camera }))]
  } catch (error) {
    return outcome(error)
  }
}

export async function saveToAlbum(blob: Blob, name: string) {
  const path = await lendFile(blob, name)
  if (platform === 'ios') return void (await Media.savePhoto({ path }))
  const albums = await Media.getAlbumsPath()
  // Rejects when the album exists already.
  await Media.createAlbum({ name: album }).catch(() => {})
  const fileName = safeFileName(name.replace(/\.\w+$/, ''), `-${Date.now()}`)
  await Media.savePhoto({ path, albumIdentifier: `${albums.path}/${album}`, fileName })
}
