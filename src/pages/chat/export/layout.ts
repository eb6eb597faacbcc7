import type { ChatMessage } from '@/api/records/chat'
import { placeholderCaption } from '../composer/user-message'
import { groupMessagesByTime } from '../messages/time-dividers'

/** All lengths are in pixels of the exported image before it is scaled down. */
export const imageWidth = 750
export const bubblePadding = 24
export const bubbleWidth = 520
export const dividerHeight = 70
/** The height of the character's name, which stands above each text bubble of the character. */
export const nameHeight = 36
const headerHeight = 180
const footerHeight = 140
const captionHeight = 50
/** Height divided by width, for an image that could not be loaded. */
const missingImageRatio = 1.25

const maxImageHeight = 8000
const minScale = 0.5

interface BaseRow {
  isUser: boolean
  dividerText: string
}
export interface TextRow extends BaseRow {
  kind: 'text'
  lines: string[]
  lineHeight: number
  fontSize: number
}
export interface PictureRow extends BaseRow {
  kind: 'picture'
  address: string
  width: number
  height: number
  caption: string
}
export type Row = TextRow | PictureRow

/** What is drawn on one image. A long transcript needs several. */
export interface TranscriptImage {
  height: number
  rows: { y: number; row: Row }[]
}

export interface Measures {
  fontScale: number
  widthOf: (text: string, fontSize: number) => number
  sizeOf: (address: string) => { width: number; height: number } | undefined
}

export const pictureUrlOf = ({ extra, image_url, content }: ChatMessage) =>
  extra?.image_url || image_url || content || ''

const closingMarks = '，。、；：！？…」』）》】”’'
const lastCharacterWithMarks = new RegExp(`[^${closingMarks}][${closingMarks}]*$`, 'u')

/** Breaks a text into lines. A closing mark, such as a comma, does not start a line. */
export function wrapText(text: string, width: number, widthOf: (text: string) => number): string[] {
  const lines: string[] = []
  let line = ''
  for (const character of text) {
    const isBreak = character === '\n'
    if (isBreak || (line && widthOf(line + character) > width)) {
      // A line must not start with a closing mark, such as a comma. So the last letter of this line moves to the next
      // line, in front of the mark. If this line would then be empty, it stays as it is.
      const finished = closingMarks.includes(character) ? line.replace(lastCharacterWithMarks, '') : line
      lines.push(finished || line)
      line = finished && line.slice(finished.length)
    }
    if (!isBreak) line += character
  }
  return line ? [...lines, line] : lines
}

function pictureRow(message: ChatMessage, base: BaseRow, { sizeOf }: Measures): PictureRow {
  const address = pictureUrlOf(message)
  const size = sizeOf(address) ?? { width: bubbleWidth, height: bubbleWidth * missingImageRatio }
  const width = Math.min(size.width, bubbleWidth)
  const caption = message.extra?.caption ?? ''
  return {
    ...base,
    kind: 'picture',
    address,
    width,
    height: Math.round((width * size.height) / size.width),
    caption: caption === placeholderCaption ? '' : caption,
  }
}

function textRow({ content }: ChatMessage, base: BaseRow, { fontScale, widthOf }: Measures): TextRow {
  const fontSize = Math.round(30 * fontScale)
  const lines = wrapText(content ?? '', bubbleWidth - 2 * bubblePadding, (text) => widthOf(text, fontSize))
  return { ...base, kind: 'text', lines, lineHeight: Math.round(30 * fontScale * 1.55), fontSize }
}

export const bubbleHeight = (row: Row) =>
  2 * bubblePadding +
  (row.kind === 'text' ? row.lines.length * row.lineHeight : row.height + (row.caption ? captionHeight : 0))

const rowHeight = (row: Row) =>
  (row.dividerText ? dividerHeight : 0) + bubbleHeight(row) + (row.kind === 'text' && !row.isUser ? 60 : 20)

/** Splits a text that is taller than a whole image into several rows. */
function splitRow(row: Row, maxHeight: number): Row[] {
  const excess = rowHeight(row) - maxHeight
  if (row.kind === 'picture' || excess <= 0) return [row]
  const lineCount = row.lines.length - Math.ceil(excess / row.lineHeight)
  const rest = { ...row, dividerText: '', lines: row.lines.slice(lineCount) }
  return [{ ...row, lines: row.lines.slice(0, lineCount) }, ...splitRow(rest, maxHeight)]
}

function placeRows(rows: Row[]): TranscriptImage {
  let y = headerHeight
  const placedRows = rows.map((row) => {
    y += rowHeight(row)
    return { y: y - rowHeight(row), row }
  })
  return { height: y + footerHeight, rows: placedRows }
}

/**
 * Arranges the messages on one image, which is scaled down if it gets too tall. If that is not enough, they are
 * distributed over several images.
 */
export function layOut(
  messages: readonly ChatMessage[],
  measures: Measures,
): { scale: number; images: TranscriptImage[] } {
  const rows = groupMessagesByTime(messages).map(({ message, dividerText }): Row => {
    const base = { isUser: message.role === 'user', dividerText }
    return message.type === 'image' ? pictureRow(message, base, measures) : textRow(message, base, measures)
  })
  const singleImage = placeRows(rows)
  const scale = Math.min(1, Math.max(minScale, maxImageHeight / singleImage.height))
  const maxRowsHeight = maxImageHeight / scale - headerHeight - footerHeight
  if (singleImage.height <= maxImageHeight / minScale) return { scale, images: [singleImage] }

  const rowsByImage: Row[][] = [[]]
  let usedHeight = 0
  for (const row of rows.flatMap((row) => splitRow(row, maxRowsHeight))) {
    usedHeight += rowHeight(row)
    if (usedHeight > maxRowsHeight) {
      rowsByImage.push([])
      usedHeight = rowHeight(row)
    }
    rowsByImage.at(-1)!.push(row)
  }
  return { scale, images: rowsByImage.map(placeRows) }
}
