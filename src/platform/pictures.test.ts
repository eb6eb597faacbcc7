import { Blob } from 'node:buffer'
import { expect, it, vi } from 'vitest'
import { saveToAlbum } from './phone-pictures'
import { bytesOf } from './photo-metadata/exif'
import { savePicture } from './pictures'

vi.mock('./runtime', () => ({ platform: 'android', hasPhonePlugins: true }))
vi.mock('./phone-pictures', () => ({ saveToAlbum: vi.fn() }))

it.each([
  ['JPEG', '\xff\xd8\xff\xe0', '.jpg'],
  ['WebP', 'RIFF\x24\0\0\0WEBPVP8 ', '.webp'],
  ['GIF', 'GIF89a', '.gif'],
  ['PNG', '\x89PNG\r\n\x1a\n', '.png'],
])(
  'a %s picture without a media type is saved in the album with the right file extension, even if its title has a dot',
  async (_, start, ending) => {
    const picture = new Blob([bytesOf(start)]) as globalThis.Blob
    await savePicture(picture, 'Dr.Lin')
    expect(saveToAlbum).toHaveBeenLastCalledWith(picture, `Dr.Lin${ending}`)
  },
)
