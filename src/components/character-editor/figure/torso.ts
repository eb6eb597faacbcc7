import type { ShapedBone } from '../model/sliders'
import { ACCENT, accent, type Pen } from './pen'

const sides = [-1, 1]

export function drawTorso(pen: Pen, shape: ShapedBone, isSelected: boolean) {
  const { context, trace, stroke, ellipse, bend } = pen
  const { height: h, shoulderWidth: shoulders, waistWidth: waist, chestDepth } = shape
  const chest = (chestDepth! / 100) * shoulders! * 0.22
  const top = -0.25 * h
  const chestY = -0.1 * h
  const waistY = 0.5 * h

  for (const side of sides) {
    context.beginPath()
    context.moveTo(side * 0.5 * shoulders!, top)
    context.bezierCurveTo(
      side * 0.55 * shoulders!,
      chestY - 0.1 * h,
      side * (0.6 * waist! + 0.3 * chest),
      chestY,
      side * 0.5 * waist!,
      waistY,
    )
    if (isSelected) stroke(ACCENT, 2.2)
    else stroke(accent(0.45), 1.6)
  }
  trace([-0.5 * shoulders!, top], [0.5 * shoulders!, top])
  stroke(accent(0.5), 1.5)
  trace([-0.5 * waist!, waistY], [0.5 * waist!, waistY])
  stroke(accent(0.45), 1.2)
  for (const side of sides) {
    ellipse(side * 0.18 * shoulders!, chestY, chest, 0.9 * chest)
    stroke(accent(0.35), 1)
  }
  const collar = top + 0.05 * h
  bend([-0.45 * shoulders!, collar], [0, top + 0.12 * h], [0.45 * shoulders!, collar])
  stroke(accent(0.3), 0.8)
  context.setLineDash([3, 3])
  trace([0, top + 0.08 * h], [0, waistY - 0.05 * h])
  stroke(accent(0.18))
  context.setLineDash([])
  drawAbdominals(pen, shape, top + 0.25 * h, waistY - 0.08 * h)
}

function drawAbdominals({ trace, stroke, bend }: Pen, shape: ShapedBone, top: number, bottom: number) {
  const definition = shape.abDefinition! / 100
  if (!(definition > 0.05)) return
  const opacity = 0.25 + 0.4 * definition
  const rows = Math.floor(4 + 2 * definition)
  const rowHeight = (bottom - top) / rows
  const width = 0.5 * shape.waistWidth! * (0.6 + 0.6 * definition)
  for (let index = 0; index < rows; index++) {
    const y = top + index * rowHeight
    for (const side of sides) {
      bend(
        [side * 0.5 * width, y],
        [side * 0.2 * width, y + 0.5 * rowHeight],
        [side * 0.5 * width, y + rowHeight],
      )
      stroke(accent(opacity), 1 + 0.8 * definition)
    }
    if (index === rows - 1) continue
    trace([-0.4 * width, y + rowHeight], [0.4 * width, y + rowHeight])
    stroke(accent(0.6 * opacity), 0.7)
  }
  trace([0, top], [0, bottom])
  stroke(accent(0.3 + 0.4 * definition), 1)
}

/**
 * Draws the pelvis. Its upper edge is as wide as the waist of the torso, so that both parts meet. The default width
 * is for poses without a torso.
 */
export function drawPelvis(
  { context, trace, stroke }: Pen,
  { width, height: h, hipWidth: hips }: ShapedBone,
  waist = 0.55 * width,
  isSelected: boolean,
) {
  context.beginPath()
  context.moveTo(-0.5 * waist, -0.5 * h)
  context.quadraticCurveTo(-0.5 * hips!, 0, -0.15 * hips!, 0.5 * h)
  context.lineTo(0.15 * hips!, 0.5 * h)
  context.quadraticCurveTo(0.5 * hips!, 0, 0.5 * waist, -0.5 * h)
  context.closePath()
  if (isSelected) stroke(ACCENT, 2.2)
  else stroke(accent(0.45), 1.6)
  context.beginPath()
  context.arc(0, 0.5 * h, 0.2 * hips!, 0, Math.PI)
  stroke(accent(0.25), 0.8)
  trace([-0.5 * waist, -0.5 * h], [0.5 * waist, -0.5 * h])
  stroke(accent(0.45), 1.2)
}
