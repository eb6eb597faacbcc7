// @vitest-environment node
import { expect, it } from 'vitest'
import { withoutNotes } from './photo-notes'

const bytesOf = (text: string) => [...text].map((letter) => letter.charCodeAt(0))
const segment = (kind: number, text: string) => [0xff, kind, 0, text.length + 2, ...bytesOf(text)]
const start = [0xff, 0xd8]
const end = [0xff, 0xd9]
const needed = [
  segment(0xe0, 'JFIF\0'),
  segment(0xe2, 'ICC_PROFILE\0colours'),
  [0xff, ...segment(0xdb, 'tables')],
]
const drawn = [...segment(0xda, 'scan'), 1, 0xff, 0, 2, 0xff, 0xd3, 3]
/** How the camera was held, in either order of bytes. */
const exif = (turn: number, order: 'II' | 'MM') => {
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
  return `Exif\0\0${order}${written.join('')}\0\0`
}

it.each(['II', 'MM'] as const)(
  'a photo keeps its looks and its turn (%s), and tells nothing else',
  async (order) => {
    const photo = [
      ...start,
      ...segment(0xe1, `${exif(6, order)}\0\0\0\0N31.2304 E121.4737`),
      ...needed.flat(),
      ...segment(0xe1, 'http://ns.adobe.com/xap/1.0/\0home'),
      ...segment(0xe2, 'MPF\0'),
      ...segment(0xfe, 'by me'),
      ...drawn,
      ...drawn,
      ...end,
      ...bytesOf('a film'),
    ]
    const sent = await withoutNotes(new Blob([Uint8Array.from(photo)], { type: 'image/jpeg' }))
    expect(sent.type).toBe('image/jpeg')
    const turn = segment(0xe1, `${exif(6, 'MM')}\0\0\0\0`)
    expect([...new Uint8Array(await sent.arrayBuffer())]).toEqual(
      [start, turn, ...needed, drawn, drawn, end].flat(),
    )
  },
)

it.each([
  ['no photo', bytesOf('no picture')],
  ['a damaged photo', [...start, 1, 2, 3]],
])('%s stays as it is', async (_, bytes) => {
  const file = new Blob([Uint8Array.from(bytes)])
  expect(await withoutNotes(file)).toBe(file)
})
