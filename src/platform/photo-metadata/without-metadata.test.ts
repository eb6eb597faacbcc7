// @vitest-environment node
import { crc32 } from 'node:zlib'
import { expect, it } from 'vitest'
import { withoutMetadata } from './without-metadata'

const place = 'N31.2304 E121.4737'
/** EXIF data with an orientation, in either byte order. */
const turned = (turn: number, order: 'II' | 'MM') => {
  const numbers = [
    '\0*',
    '\0\0\0\x08',
    '\0\x01',
    '\x01\x12',
    '\0\x03',
    '\0\0\0\x01',
    `\0${String.fromCharCode(turn)}`,
  ]
  const written = numbers.map((number) => (order === 'MM' ? number : [...number].reverse().join('')))
  return `${order}${written.join('')}\0\0`
}
const turn = `${turned(6, 'MM')}\0\0\0\0`

const segment = (kind: number, text: string) =>
  `\xff${String.fromCharCode(kind)}\0${String.fromCharCode(text.length + 2)}${text}`
const profile = segment(0xe2, 'ICC_PROFILE\0colours')
const scan = `${segment(0xda, 'scan')}\x01\xff\0\x02\xff\xd3\x03`
const jpeg = (...parts: string[]) =>
  `\xff\xd8${segment(0xe0, 'JFIF\0')}${parts.join('')}${scan}${scan}\xff\xd9`

const number = (value: number) =>
  [24, 16, 8, 0].map((bits) => String.fromCharCode((value >>> bits) & 255)).join('')
const bytes = (text: string) => Buffer.from(text, 'latin1')
const chunk = (kind: string, text: string) =>
  `${number(text.length)}${kind}${text}${number(crc32(bytes(kind + text)))}`
const png = (...parts: string[]) =>
  `\x89PNG\r\n\x1a\n${chunk('IHDR', 'size')}${parts.join('')}${chunk('IDAT', 'drawn')}${chunk('IEND', '')}`

const little = (value: number) => [...number(value)].reverse().join('')
const part = (kind: string, text: string) =>
  `${kind}${little(text.length)}${text}${text.length % 2 ? '\0' : ''}`
const webp = (contents: string, ...parts: string[]) => {
  const body = `WEBP${part('VP8X', `${contents}size`)}${part('VP8 ', 'drawn')}${parts.join('')}`
  return `RIFF${little(body.length)}${body}`
}

it.each([
  [
    'a JPEG photo keeps only its orientation and colour profile',
    jpeg(
      segment(0xe1, `Exif\0\0${turned(6, 'II')}\0\0\0\0${place}`),
      `\xff${profile}`,
      segment(0xe1, 'http://ns.adobe.com/xap/1.0/\0home'),
      segment(0xe2, 'MPF\0'),
      segment(0xfe, 'by me'),
      segment(0xe0, `JFXX\0${place}`),
    ) + 'a film',
    jpeg(segment(0xe1, `Exif\0\0${turn}`), profile),
  ],
  [
    'a JPEG photo with broken EXIF data loses all of it',
    jpeg(segment(0xe1, `Exif\0\0MM\0*\0\0\xff\xff${place}`)),
    jpeg(),
  ],
  [
    'a JPEG photo with stray bytes between its segments loses these as well',
    jpeg(place, segment(0xe1, `Exif\0\0${place}`)),
    jpeg(),
  ],
  [
    'a PNG photo keeps only its orientation and colour profile',
    png(chunk('eXIf', turned(6, 'MM') + place), chunk('iCCP', 'colours'), chunk('iTXt', place)) + 'a film',
    png(chunk('eXIf', turn), chunk('iCCP', 'colours')),
  ],
  ['a PNG photo with broken EXIF data loses all of it', png(chunk('eXIf', place)), png()],
  [
    'a WebP photo keeps only its orientation',
    webp('\x2c', part('EXIF', `Exif\0\0${turned(6, 'II')}${place}`), part('XMP ', place)) + 'a film',
    webp('\x28', part('EXIF', `Exif\0\0${turn}`)),
  ],
  ['a WebP photo with broken EXIF data loses all of it', webp('\x08', part('EXIF', place)), webp('\0')],
  ['a GIF is not changed', `GIF89a${place}`, `GIF89a${place}`],
])('removing the metadata of a photo: %s', async (_, picked, sent) => {
  const photo = await withoutMetadata(new Blob([bytes(picked)], { type: 'image/any' }))
  expect(photo.type).toBe('image/any')
  expect(Buffer.from(await photo.arrayBuffer()).toString('latin1')).toBe(sent)
})

it('if a photo cannot be read, its metadata are not removed, and the photo stays as it is', async () => {
  const photo = new Blob(['gone'])
  photo.arrayBuffer = () => Promise.reject(new Error('NotReadableError'))
  expect(await withoutMetadata(photo)).toBe(photo)
})
