import { expect, test, vi } from 'vitest'
import { pickOnPhone } from './phone-pictures'

const phone = vi.hoisted(() => ({
  platform: '',
  appFolder: 'file:///storage/emulated/0/Android/data/app/files/',
  /** The photos in the folder of the app, by their paths. */
  files: new Map<string, string>(),
}))
vi.mock('./runtime', () => ({
  get platform() {
    return phone.platform
  },
}))
vi.mock('@capacitor/camera', () => ({
  Camera: {
    async getPhoto() {
      const path = `${phone.appFolder}Pictures/1.jpg`
      phone.files.set(path, 'pixels')
      return { path, webPath: '/local/1.jpg', format: 'jpeg' }
    },
  },
  CameraResultType: {},
  CameraSource: {},
}))
vi.mock('@capacitor/filesystem', () => ({
  Directory: { External: 'EXTERNAL' },
  Filesystem: {
    async deleteFile({ path, directory }: { path: string; directory?: string }) {
      if (phone.platform === 'android' && !directory)
        throw new Error('The phone asks for access to all files')
      phone.files.delete(directory ? phone.appFolder + path : path)
    },
  },
}))

test.each(['android', 'ios'])(
  'a photo taken with the camera is read, and its file does not stay on the phone (%s)',
  async (platform) => {
    phone.platform = platform
    const readFile = async () => new Blob([[...phone.files.values()][0]!])
    vi.stubGlobal('fetch', async () => ({ blob: readFile }))
    const [photo] = (await pickOnPhone('camera', 1)) as { blob: Blob }[]
    expect(photo!.blob.size).toBe(6)
    expect(phone.files.size).toBe(0)
  },
)
