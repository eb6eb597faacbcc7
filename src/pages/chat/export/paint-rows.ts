import {
  bubbleHeight,
  bubblePadding,
  bubbleWidth,
  dividerHeight,
  nameHeight,
  imageWidth,
  type PictureRow,
  type Row,
  type TextRow,
} from './layout'
import { drawText, equalCorners, roundRect, paintAvatar, type PaintTools } from './paint-tools'

/** Where the character's bubbles begin, and where those of the user end. */
const characterBubbleLeft = 96
const userBubbleRight = imageWidth - 30
const maxCaptionLength = 40

export function paintRow(tools: PaintTools, row: Row, y: number) {
  if (row.dividerText) paintDivider(tools, row.dividerText, y)
  const bubbleY = y + (row.dividerText ? dividerHeight : 0)
  if (row.kind === 'picture') paintPictureBubble(tools, row, bubbleY)
  else paintTextBubble(tools, row, bubbleY)
}

function paintDivider(tools: PaintTools, text: string, y: number) {
  const { context } = tools
  context.font = '22px sans-serif'
  const width = context.measureText(text).width + 40
  roundRect(context, [(imageWidth - width) / 2, y + 14, width, 42], equalCorners(21))
  context.fillStyle = 'rgba(0,0,0,.06)'
  context.fill()
  drawText(tools, text, imageWidth / 2, y + 42, {
    font: '22px',
    colour: tools.textColour('#999'),
    align: 'center',
  })
}

/** Outlines a bubble, for the caller to fill, and returns its left edge. */
function outlineBubble({ context }: PaintTools, row: Row, y: number, width: number) {
  const x = row.isUser ? userBubbleRight - width : characterBubbleLeft
  roundRect(context, [x, y, width, bubbleHeight(row)], row.isUser ? [20, 20, 6, 20] : [6, 20, 20, 20])
  return x
}

function paintPictureBubble(tools: PaintTools, row: PictureRow, y: number) {
  const { context, pictureAt } = tools
  const x = outlineBubble(tools, row, y, row.width + 2 * bubblePadding) + bubblePadding
  context.fillStyle = '#FFFFFF'
  context.fill()
  const picture = pictureAt(row.address)
  if (picture) {
    context.save()
    roundRect(context, [x, y + bubblePadding, row.width, row.height], equalCorners(12))
    context.clip()
    context.drawImage(picture, x, y + bubblePadding, row.width, row.height)
    context.restore()
  }
  const caption = [...row.caption].slice(0, maxCaptionLength).join('')
  const bottom = y + bubbleHeight(row) - bubblePadding
  drawText(tools, caption, x, bottom - 20, { font: '26px', colour: '#1A1A1A', maxWidth: row.width })
}

function paintTextBubble(tools: PaintTools, row: TextRow, y: number) {
  const top = row.isUser ? y : y + nameHeight
  const x = outlineBubble(tools, row, top, bubbleWidth)
  if (row.isUser) fillUserBubble(tools, row, x, top)
  else fillCharacterBubble(tools, row, x, top)
  const textStyle = { font: `${row.fontSize}px`, colour: row.isUser ? '#FFFFFF' : '#1A1A1A' }
  row.lines.forEach((line, index) =>
    drawText(
      tools,
      line,
      x + bubblePadding,
      top + bubblePadding + (index + 1) * row.lineHeight - 8,
      textStyle,
    ),
  )
}

function fillUserBubble({ context }: PaintTools, row: TextRow, x: number, y: number) {
  const colours = context.createLinearGradient(x, y, x + bubbleWidth, y + bubbleHeight(row))
  colours.addColorStop(0, '#FF6B35')
  colours.addColorStop(1, '#FF8C5A')
  context.fillStyle = colours
  context.fill()
}

function fillCharacterBubble(tools: PaintTools, row: TextRow, x: number, y: number) {
  const { context, character } = tools
  context.fillStyle = '#FFFFFF'
  context.fill()
  context.strokeStyle = '#ECECEC'
  context.lineWidth = 2
  context.stroke()
  paintAvatar(tools, 48, y, 36)
  drawText(tools, character.name, x, y - 12, {
    font: '22px',
    colour: tools.textColour('#999'),
    maxWidth: bubbleWidth,
  })

  // The badge stays above the first line of text, even if the font is small.
  const badgeY = y + Math.min(8, row.lineHeight - row.fontSize - 9)
  const right = x + bubbleWidth
  roundRect(context, [right - 66, badgeY, 56, 26], equalCorners(6))
  context.fillStyle = 'rgba(0,0,0,.28)'
  context.fill()
  drawText(tools, 'AI', right - 52, badgeY + 18, { font: '18px', colour: '#FFFFFF' })
}
