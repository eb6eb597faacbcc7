import { expect, it } from 'vitest'
import type { ChatMessage } from '@/api/records/chat'
import { bubbleHeight, layOut, wrapText, type Measures } from './layout'

const measures: Measures = {
  fontScale: 1,
  widthOf: (text, fontSize) => [...text].length * fontSize,
  sizeOf: (address) => ({ small: { width: 300, height: 600 }, wide: { width: 1040, height: 520 } })[address],
}
const say = (content: string, more: Partial<ChatMessage> = {}): ChatMessage => ({
  id: 1,
  role: 'user',
  type: 'text',
  content,
  created_at: 1_700_000_000,
  ...more,
})
const heightOf = (...messages: ChatMessage[]) => layOut(messages, measures).parts[0]!.height
const empty = 180 + 140
const divider = 70

it.each([
  ['灯\n\n船', ['灯', '', '船']],
  ['灯\n', ['灯']],
  ['一二三四五六', ['一二三四', '五六']],
  ['😀😀😀😀😀', ['😀😀😀😀', '😀']],
  ['一二三四。」五', ['一二三', '四。」五']],
  ['……………', ['…………', '…']],
  ['', []],
])('%j is written as %j', (text, lines) =>
  expect(wrapText(text, 4, (line) => [...line].length)).toEqual(lines),
)

it('every message has its place', () => {
  expect(heightOf()).toBe(empty)
  expect(heightOf(say('灯'))).toBe(empty + divider + 47 + 48 + 20)
  expect(heightOf(say('灯', { role: 'character' }))).toBe(empty + divider + 47 + 48 + 60)
  const picture = (address: string) => heightOf(say(address, { type: 'image' })) - empty - divider
  expect([picture('small'), picture('wide'), picture('missing')]).toEqual([668, 328, 718])

  const later = (seconds: number) => say('灯', { created_at: 1_700_000_000 + seconds })
  const { rows } = layOut([later(0), later(300), later(601), later(0)], measures).parts[0]!
  expect(rows.map(({ row }) => row.divider !== '')).toEqual([true, false, true, false])
  expect(rows[1]!.y).toBe(180 + divider + 115)
})

it('a page that is too tall is shrunk, then goes on in parts that cut no message', () => {
  const long = say('灯'.repeat(15 * 20))
  const height = 20 * 47 + 68
  const talk = (count: number) => layOut(Array(count).fill(long), measures)
  expect(talk(7)).toMatchObject({ scale: 1, parts: { length: 1 } })
  const shrunk = talk(12)
  expect(shrunk.parts).toHaveLength(1)
  expect(shrunk.scale * shrunk.parts[0]!.height).toBeCloseTo(8000)

  const { scale, parts } = talk(40)
  expect(scale).toBe(0.5)
  expect(parts.map(({ rows }) => rows.length)).toEqual([15, 15, 10])
  expect(parts[1]!.height).toBe(empty + 15 * height)
})

it('a message longer than a part goes on in the next', () => {
  const { parts } = layOut([say('灯'.repeat(15 * 700))], measures)
  expect(Math.max(...parts.map(({ height }) => height))).toBeLessThanOrEqual(16_000)
  const lines = parts.flatMap(({ rows }) => rows.map(({ row }) => (bubbleHeight(row) - 48) / 47))
  expect(lines.reduce((sum, count) => sum + count)).toBe(700)
})
