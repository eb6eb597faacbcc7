import { formatDate } from '@/shell/formatters'
import { pageWidth, type Part } from './layout'
import { paintRow } from './paint-rows'
import { coverBox, paintFace, write, type Pen } from './pen'

const middle = pageWidth / 2
const widest = pageWidth - 120

/** One picture of the talk, with who talked and when it was taken along. */
export function paintPart(pen: Pen, { height, rows }: Part, wallpaper: string, exportedAt: number) {
  const { context, character, pictureAt } = pen
  context.fillStyle = '#F8F9FA'
  context.fillRect(0, 0, pageWidth, height)
  const paper = pictureAt(wallpaper)
  if (paper) {
    context.globalAlpha = 0.55
    coverBox(context, paper, [0, 0, pageWidth, height])
    context.globalAlpha = 1
  }

  if (!paintFace(pen, middle, 56, 42)) {
    context.beginPath()
    context.arc(middle, 56, 42, 0, 2 * Math.PI)
    context.fillStyle = '#D8D8D8'
    context.fill()
  }
  const centred = { align: 'center', widest } as const
  write(pen, character.name, middle, 136, { font: 'bold 36px', colour: '#1A1A1A', ...centred })
  const time = formatDate(exportedAt, 'YYYY-MM-DD HH:mm')
  write(pen, time, middle, 170, { font: '24px', colour: pen.onPage('#999'), ...centred })

  for (const { row, y } of rows) paintRow(pen, row, y)

  const small = { font: '24px', colour: pen.onPage('#BBB'), ...centred }
  write(pen, `Quillmere · ${character.name}`, middle, height - 80, small)
  write(pen, formatDate(exportedAt), middle, height - 44, small)
}
