import { expect, it } from 'vitest'
import type { ChatMessage } from '@/api/records/chat'
import { bubbleHeight, layOut, wrapText, type Measures } from './layout'

const measures: Measures = {
  fontScale: 1,
  widthOf: (text, fontSize) => [...text].length * fontSize,
  sizeOf: (address) => ({ small: { width: 300, height: 600 }, wide: { width: 1040, height: 520 } })[address],
}
const textMessage = (content: string, more: Partial<ChatMessage> = {}): ChatMessage => ({
  id: 1,
  role: 'user',
  type: 'text',
  content,
  created_at: 1_700_000_000,
  ...more,
})
const heightOf = (...messages: ChatMessage[]) => layOut(messages, measures).images[0]!.height
const headerAndFooter = 180 + 140
const divider = 70

it.each([
  ['灯\n\n船', ['灯', '', '船']],
  ['灯\n', ['灯']],
  ['一二三四五六', ['一二三四', '五六']],
  ['😀😀😀😀😀', ['😀😀😀😀', '😀']],
  ['一二三四。」五', ['一二三', '四。」五']],
  ['……………', ['…………', '…']],
  ['', []],
])('on lines of four characters, the text %j is wrapped into %j', (text, lines) =>
  expect(wrapText(text, 4, (line) => [...line].length)).toEqual(lines),
)

it('the exported image of a chat is as tall as its messages, pictures and time dividers', () => {
  expect(heightOf()).toBe(headerAndFooter)
  expect(heightOf(textMessage('灯'))).toBe(headerAndFooter + divider + 47 + 48 + 20)
  expect(heightOf(textMessage('灯', { role: 'character' }))).toBe(headerAndFooter + divider + 47 + 48 + 60)
  const picture = (address: string) =>
    heightOf(textMessage(address, { type: 'image' })) - headerAndFooter - divider
  expect([picture('small'), picture('wide'), picture('missing')]).toEqual([668, 328, 718])

  const later = (seconds: number) => textMessage('灯', { created_at: 1_700_000_000 + seconds })
  const { rows } = layOut([later(0), later(300), later(601), later(0)], measures).images[0]!
  expect(rows.map(({ row }) => row.dividerText !== '')).toEqual([true, false, true, false])
  expect(rows[1]!.y).toBe(180 + divider + 115)
})

it('a long chat is exported as one scaled-down image, and a very long one as several images that begin with a new message', () => {
  const long = textMessage('灯'.repeat(15 * 20))
  const height = 20 * 47 + 68
  const layOutMessages = (count: number) => layOut(Array(count).fill(long), measures)
  expect(layOutMessages(7)).toMatchObject({ scale: 1, images: { length: 1 } })
  const shrunk = layOutMessages(12)
  expect(shrunk.images).toHaveLength(1)
  expect(shrunk.scale * shrunk.images[0]!.height).toBeCloseTo(8000)

  const { scale, images } = layOutMessages(40)
  expect(scale).toBe(0.5)
  expect(images.map(({ rows }) => rows.length)).toEqual([15, 15, 10])
  expect(images[1]!.height).toBe(headerAndFooter + 15 * height)
})

it('a message that is taller than one exported image continues on the next image', () => {
  const { images } = layOut([textMessage('灯'.repeat(15 * 700))], measures)
  expect(Math.max(...images.map(({ height }) => height))).toBeLessThanOrEqual(16_000)
  const lines = images.flatMap(({ rows }) => rows.map(({ row }) => (bubbleHeight(row) - 48) / 47))
  expect(lines.reduce((sum, count) => sum + count)).toBe(700)
})
