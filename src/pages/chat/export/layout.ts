import type { ChatMessage } from '@/api/records/chat'
import { groupMessagesByTime } from '../messages/time-groups'
import { noCaption } from '../turn/chat-turn'

/** In units of the page, which are pixels as long as it is not shrunk. */
export const pageWidth = 750
export const inset = 24
export const bubbleWidth = 520
export const dividerHeight = 70
/** Of a character, above its bubble. */
export const nameHeight = 36
const top = 180
const bottom = 140
const captionHeight = 50
const missingRatio = 1.25

const tallest = 8000
const smallestScale = 0.5

interface RowPlace {
  isUser: boolean
  /** The time above it, or nothing. */
  divider: string
}
export interface TextRow extends RowPlace {
  kind: 'text'
  lines: string[]
  lineHeight: number
  fontSize: number
}
export interface PictureRow extends RowPlace {
  kind: 'picture'
  address: string
  width: number
  height: number
  caption: string
}
export type Row = TextRow | PictureRow

export interface Part {
  height: number
  rows: { y: number; row: Row }[]
}

export interface Measures {
  fontScale: number
  widthOf: (text: string, fontSize: number) => number
  /** Nothing for a picture that is missing. */
  sizeOf: (address: string) => { width: number; height: number } | undefined
}

export const pictureOf = ({ extra, image_url, content }: ChatMessage) =>
  extra?.image_url || image_url || content || ''

const closing = '，。、；：！？…」』）》】”’'
const lastWord = new RegExp(`[^${closing}][${closing}]*$`, 'u')

/** No line begins with what closes one: the character before it goes along. */
export function wrapText(text: string, width: number, widthOf: (text: string) => number): string[] {
  const lines: string[] = []
  let line = ''
  for (const character of text) {
    const isBreak = character === '\n'
    if (isBreak || (line && widthOf(line + character) > width)) {
      const kept = closing.includes(character) ? line.replace(lastWord, '') : line
      lines.push(kept || line)
      line = kept && line.slice(kept.length)
    }
    if (!isBreak) line += character
  }
  return line ? [...lines, line] : lines
}

function pictureRow(message: ChatMessage, place: RowPlace, { sizeOf }: Measures): PictureRow {
  const address = pictureOf(message)
  const size = sizeOf(address) ?? { width: bubbleWidth, height: bubbleWidth * missingRatio }
  const width = Math.min(size.width, bubbleWidth)
  const caption = message.extra?.caption ?? ''
  return {
    ...place,
    kind: 'picture',
    address,
    width,
    height: Math.round((width * size.height) / size.width),
    caption: caption === noCaption ? '' : caption,
  }
}

function textRow({ content }: ChatMessage, place: RowPlace, { fontScale, widthOf }: Measures): TextRow {
  const fontSize = Math.round(30 * fontScale)
  const lines = wrapText(content ?? '', bubbleWidth - 2 * inset, (text) => widthOf(text, fontSize))
  return { ...place, kind: 'text', lines, lineHeight: Math.round(30 * fontScale * 1.55), fontSize }
}

export const bubbleHeight = (row: Row) =>
  2 * inset +
  (row.kind === 'text' ? row.lines.length * row.lineHeight : row.height + (row.caption ? captionHeight : 0))

const rowHeight = (row: Row) =>
  (row.divider ? dividerHeight : 0) + bubbleHeight(row) + (row.kind === 'text' && !row.isUser ? 60 : 20)

/** A text that is taller than a whole part goes on in the next. */
function split(row: Row, room: number): Row[] {
  const excess = rowHeight(row) - room
  if (row.kind === 'picture' || excess <= 0) return [row]
  const fitting = row.lines.length - Math.ceil(excess / row.lineHeight)
  const rest = { ...row, divider: '', lines: row.lines.slice(fitting) }
  return [{ ...row, lines: row.lines.slice(0, fitting) }, ...split(rest, room)]
}

function partOf(rows: Row[]): Part {
  let y = top
  const placed = rows.map((row) => {
    y += rowHeight(row)
    return { y: y - rowHeight(row), row }
  })
  return { height: y + bottom, rows: placed }
}

/** One page as long as it can be shrunk to what a picture holds, else parts that end between two messages. */
export function layOut(
  messages: readonly ChatMessage[],
  measures: Measures,
): { scale: number; parts: Part[] } {
  const rows = groupMessagesByTime(messages).map(({ message, divider }): Row => {
    const place = { isUser: message.role === 'user', divider }
    return message.type === 'image' ? pictureRow(message, place, measures) : textRow(message, place, measures)
  })
  const whole = partOf(rows)
  const scale = Math.min(1, Math.max(smallestScale, tallest / whole.height))
  const room = tallest / scale - top - bottom
  if (whole.height <= tallest / smallestScale) return { scale, parts: [whole] }

  const parts: Row[][] = [[]]
  let used = 0
  for (const row of rows.flatMap((row) => split(row, room))) {
    used += rowHeight(row)
    if (used > room) {
      parts.push([])
      used = rowHeight(row)
    }
    parts.at(-1)!.push(row)
  }
  return { scale, parts: parts.map(partOf) }
}
