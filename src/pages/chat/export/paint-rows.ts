import {
  bubbleHeight,
  bubbleWidth,
  dividerHeight,
  inset,
  nameHeight,
  pageWidth,
  type PictureRow,
  type Row,
  type TextRow,
} from './layout'
import { allRound, paintFace, roundRect, write, type Pen } from './pen'

const characterEdge = 96
const userEdge = pageWidth - 30
const longestCaption = 40

export function paintRow(pen: Pen, row: Row, y: number) {
  if (row.divider) paintDivider(pen, row.divider, y)
  const place = y + (row.divider ? dividerHeight : 0)
  if (row.kind === 'picture') paintPicture(pen, row, place)
  else paintText(pen, row, place)
}

function paintDivider(pen: Pen, text: string, y: number) {
  const { context } = pen
  context.font = '22px sans-serif'
  const width = context.measureText(text).width + 40
  roundRect(context, [(pageWidth - width) / 2, y + 14, width, 42], allRound(21))
  context.fillStyle = 'rgba(0,0,0,.06)'
  context.fill()
  write(pen, text, pageWidth / 2, y + 42, { font: '22px', colour: pen.onPage('#999'), align: 'center' })
}

/** Traces the bubble and returns where it begins. The corner next to whoever speaks is small. */
function traceBubble({ context }: Pen, row: Row, y: number, width: number) {
  const x = row.isUser ? userEdge - width : characterEdge
  roundRect(context, [x, y, width, bubbleHeight(row)], row.isUser ? [20, 20, 6, 20] : [6, 20, 20, 20])
  return x
}

function paintPicture(pen: Pen, row: PictureRow, y: number) {
  const { context, pictureAt } = pen
  const x = traceBubble(pen, row, y, row.width + 2 * inset) + inset
  context.fillStyle = '#FFFFFF'
  context.fill()
  const picture = pictureAt(row.address)
  if (picture) {
    context.save()
    roundRect(context, [x, y + inset, row.width, row.height], allRound(12))
    context.clip()
    context.drawImage(picture, x, y + inset, row.width, row.height)
    context.restore()
  }
  const caption = [...row.caption].slice(0, longestCaption).join('')
  const foot = y + bubbleHeight(row) - inset
  write(pen, caption, x, foot - 20, { font: '26px', colour: '#1A1A1A', widest: row.width })
}

function paintText(pen: Pen, row: TextRow, y: number) {
  const top = row.isUser ? y : y + nameHeight
  const x = traceBubble(pen, row, top, bubbleWidth)
  if (row.isUser) fillUserBubble(pen, row, x, top)
  else fillCharacterBubble(pen, row, x, top)
  const words = { font: `${row.fontSize}px`, colour: row.isUser ? '#FFFFFF' : '#1A1A1A' }
  row.lines.forEach((line, place) =>
    write(pen, line, x + inset, top + inset + (place + 1) * row.lineHeight - 8, words),
  )
}

function fillUserBubble({ context }: Pen, row: TextRow, x: number, y: number) {
  const colours = context.createLinearGradient(x, y, x + bubbleWidth, y + bubbleHeight(row))
  colours.addColorStop(0, '#FF6B35')
  colours.addColorStop(1, '#FF8C5A')
  context.fillStyle = colours
  context.fill()
}

function fillCharacterBubble(pen: Pen, row: TextRow, x: number, y: number) {
  const { context, character } = pen
  context.fillStyle = '#FFFFFF'
  context.fill()
  context.strokeStyle = '#ECECEC'
  context.lineWidth = 2
  context.stroke()
  paintFace(pen, 48, y, 36)
  write(pen, character.name, x, y - 12, { font: '22px', colour: pen.onPage('#999'), widest: bubbleWidth })

  // Above the first line, also where the letters are small.
  const badge = y + Math.min(8, row.lineHeight - row.fontSize - 9)
  const right = x + bubbleWidth
  roundRect(context, [right - 66, badge, 56, 26], allRound(6))
  context.fillStyle = 'rgba(0,0,0,.28)'
  context.fill()
  write(pen, 'AI', right - 52, badge + 18, { font: '18px', colour: '#FFFFFF' })
}
