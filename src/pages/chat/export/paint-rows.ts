import {
  bubbleHeight,
  bubblePadding,
  bubbleWidth,
  dividerHeight,
  nameHeight,
  pageWidth,
  type PictureRow,
  type Row,
  type TextRow,
} from './layout'
import { drawText, equalCorners, outlineRoundRect, paintAvatar, type Pen } from './pen'

/** Where the character's bubbles begin, and where those of the user end. */
const characterBubbleLeft = 96
const userBubbleRight = pageWidth - 30
const maxCaptionLength = 40

export function paintRow(pen: Pen, row: Row, y: number) {
  if (row.dividerText) paintDivider(pen, row.dividerText, y)
  const bubbleY = y + (row.dividerText ? dividerHeight : 0)
  if (row.kind === 'picture') paintPicture(pen, row, bubbleY)
  else paintText(pen, row, bubbleY)
}

function paintDivider(pen: Pen, text: string, y: number) {
  const { context } = pen
  context.font = '22px sans-serif'
  const width = context.measureText(text).width + 40
  outlineRoundRect(context, [(pageWidth - width) / 2, y + 14, width, 42], equalCorners(21))
  context.fillStyle = 'rgba(0,0,0,.06)'
  context.fill()
  drawText(pen, text, pageWidth / 2, y + 42, {
    font: '22px',
    colour: pen.textColour('#999'),
    align: 'center',
  })
}

/** Outlines a bubble, for the caller to fill, and returns its left edge. */
function outlineBubble({ context }: Pen, row: Row, y: number, width: number) {
  const x = row.isUser ? userBubbleRight - width : characterBubbleLeft
  outlineRoundRect(context, [x, y, width, bubbleHeight(row)], row.isUser ? [20, 20, 6, 20] : [6, 20, 20, 20])
  return x
}

function paintPicture(pen: Pen, row: PictureRow, y: number) {
  const { context, pictureAt } = pen
  const x = outlineBubble(pen, row, y, row.width + 2 * bubblePadding) + bubblePadding
  context.fillStyle = '#FFFFFF'
  context.fill()
  const picture = pictureAt(row.address)
  if (picture) {
    context.save()
    outlineRoundRect(context, [x, y + bubblePadding, row.width, row.height], equalCorners(12))
    context.clip()
    context.drawImage(picture, x, y + bubblePadding, row.width, row.height)
    context.restore()
  }
  const caption = [...row.caption].slice(0, maxCaptionLength).join('')
  const bottom = y + bubbleHeight(row) - bubblePadding
  drawText(pen, caption, x, bottom - 20, { font: '26px', colour: '#1A1A1A', maxWidth: row.width })
}

function paintText(pen: Pen, row: TextRow, y: number) {
  const top = row.isUser ? y : y + nameHeight
  const x = outlineBubble(pen, row, top, bubbleWidth)
  if (row.isUser) fillUserBubble(pen, row, x, top)
  else fillCharacterBubble(pen, row, x, top)
  const textStyle = { font: `${row.fontSize}px`, colour: row.isUser ? '#FFFFFF' : '#1A1A1A' }
  row.lines.forEach((line, index) =>
    drawText(pen, line, x + bubblePadding, top + bubblePadding + (index + 1) * row.lineHeight - 8, textStyle),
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
  paintAvatar(pen, 48, y, 36)
  drawText(pen, character.name, x, y - 12, {
    font: '22px',
    colour: pen.textColour('#999'),
    maxWidth: bubbleWidth,
  })

  // The badge stays above the first line of text, even if the font is small.
  const badgeY = y + Math.min(8, row.lineHeight - row.fontSize - 9)
  const right = x + bubbleWidth
  outlineRoundRect(context, [right - 66, badgeY, 56, 26], equalCorners(6))
  context.fillStyle = 'rgba(0,0,0,.28)'
  context.fill()
  drawText(pen, 'AI', right - 52, badgeY + 18, { font: '18px', colour: '#FFFFFF' })
}
