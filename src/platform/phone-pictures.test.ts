import { expect, test, vi } from 'vitest'
import { pickOnPhone } from './phone-pictures'

/** The photos in the folder of the app, by their paths. */
const files = vi.hoisted(() => new Map<string, string>())
vi.mock('@capacitor/camera', () => ({
  Camera: {
    async getPhoto() {
      files.set('file:///Pictures/1.jpg', 'pixels')
      return { path: 'file:///Pictures/1.jpg', webPath: '/local/1.jpg', format: 'jpeg' }
    },
  },
  CameraResultType: {},
  CameraSource: {},
}))
vi.mock('@capacitor/filesystem', () => ({
  Directory: {},
  Filesystem: { deleteFile: async ({ path }: { path: string }) => void files.delete(path) },
}))

test('a photo taken with the camera is read, and its file does not stay on the phone', async () => {
  const readFile = async () => new Blob([files.get('file:///Pictures/1.jpg')!])
  vi.stubGlobal('fetch', async () => ({ blob: readFile }))
  const [photo] = (await pickOnPhone('camera', 1)) as { blob: Blob }[]
  expect(photo!.blob.size).toBe(6)
  expect(files.size).toBe(0)
})
