import { formatDate } from '@/shell/formatters'
import { imageWidth, type TranscriptImage } from './layout'
import { paintRow } from './paint-rows'
import { drawCropped, drawText, paintAvatar, type PaintTools } from './paint-tools'

const middleX = imageWidth / 2
const maxTextWidth = imageWidth - 120

/** Draws one image of the transcript: the character's name and the time of the export, the messages and a footer. */
export function paintImage(
  tools: PaintTools,
  { height, rows }: TranscriptImage,
  wallpaper: string,
  exportedAt: number,
) {
  const { context, character, pictureAt } = tools
  context.fillStyle = '#F8F9FA'
  context.fillRect(0, 0, imageWidth, height)
  const wallpaperImage = pictureAt(wallpaper)
  if (wallpaperImage) {
    context.globalAlpha = 0.55
    drawCropped(context, wallpaperImage, [0, 0, imageWidth, height])
    context.globalAlpha = 1
  }

  if (!paintAvatar(tools, middleX, 56, 42)) {
    context.beginPath()
    context.arc(middleX, 56, 42, 0, 2 * Math.PI)
    context.fillStyle = '#D8D8D8'
    context.fill()
  }
  const centred = { align: 'center', maxWidth: maxTextWidth } as const
  drawText(tools, character.name, middleX, 136, { font: 'bold 36px', colour: '#1A1A1A', ...centred })
  const time = formatDate(exportedAt, 'YYYY-MM-DD HH:mm')
  drawText(tools, time, middleX, 170, { font: '24px', colour: tools.textColour('#999'), ...centred })

  for (const { row, y } of rows) paintRow(tools, row, y)

  const footerStyle = { font: '24px', colour: tools.textColour('#BBB'), ...centred }
  drawText(tools, `Quillmere · ${character.name}`, middleX, height - 80, footerStyle)
  drawText(tools, formatDate(exportedAt), middleX, height - 44, footerStyle)
}
