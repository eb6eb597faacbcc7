import { formatDate } from '@/shell/formatters'
import { pageWidth, type Part } from './layout'
import { paintRow } from './paint-rows'
import { drawCover, drawText, paintAvatar, type Pen } from './pen'

const middleX = pageWidth / 2
const maxTextWidth = pageWidth - 120

/** Draws one image of the transcript: the character's name and the time of the export, the messages and a footer. */
export function paintPart(pen: Pen, { height, rows }: Part, wallpaper: string, exportedAt: number) {
  const { context, character, pictureAt } = pen
  context.fillStyle = '#F8F9FA'
  context.fillRect(0, 0, pageWidth, height)
  const wallpaperImage = pictureAt(wallpaper)
  if (wallpaperImage) {
    context.globalAlpha = 0.55
    drawCover(context, wallpaperImage, [0, 0, pageWidth, height])
    context.globalAlpha = 1
  }

  if (!paintAvatar(pen, middleX, 56, 42)) {
    context.beginPath()
    context.arc(middleX, 56, 42, 0, 2 * Math.PI)
    context.fillStyle = '#D8D8D8'
    context.fill()
  }
  const centred = { align: 'center', maxWidth: maxTextWidth } as const
  drawText(pen, character.name, middleX, 136, { font: 'bold 36px', colour: '#1A1A1A', ...centred })
  const time = formatDate(exportedAt, 'YYYY-MM-DD HH:mm')
  drawText(pen, time, middleX, 170, { font: '24px', colour: pen.textColour('#999'), ...centred })

  for (const { row, y } of rows) paintRow(pen, row, y)

  const footerStyle = { font: '24px', colour: pen.textColour('#BBB'), ...centred }
  drawText(pen, `Quillmere · ${character.name}`, middleX, height - 80, footerStyle)
  drawText(pen, formatDate(exportedAt), middleX, height - 44, footerStyle)
}
