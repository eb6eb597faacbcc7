import type { BoneShape } from '../model/sliders'
import { ACCENT, fadedAccent, type Pen } from './pen'

const sides = [-1, 1]

export function drawTorso(pen: Pen, shape: BoneShape, isSelected: boolean) {
  const { context, linePath, stroke, ellipsePath, curvePath } = pen
  const { height: h, shoulderWidth: shoulders, waistWidth: waist, chestDepth } = shape
  const chestRadius = (chestDepth! / 100) * shoulders! * 0.22
  const topY = -0.25 * h
  const chestY = -0.1 * h
  const waistY = 0.5 * h

  for (const side of sides) {
    context.beginPath()
    context.moveTo(side * 0.5 * shoulders!, topY)
    context.bezierCurveTo(
      side * 0.55 * shoulders!,
      chestY - 0.1 * h,
      side * (0.6 * waist! + 0.3 * chestRadius),
      chestY,
      side * 0.5 * waist!,
      waistY,
    )
    if (isSelected) stroke(ACCENT, 2.2)
    else stroke(fadedAccent(0.45), 1.6)
  }
  linePath([-0.5 * shoulders!, topY], [0.5 * shoulders!, topY])
  stroke(fadedAccent(0.5), 1.5)
  linePath([-0.5 * waist!, waistY], [0.5 * waist!, waistY])
  stroke(fadedAccent(0.45), 1.2)
  for (const side of sides) {
    ellipsePath(side * 0.18 * shoulders!, chestY, chestRadius, 0.9 * chestRadius)
    stroke(fadedAccent(0.35), 1)
  }
  const collarY = topY + 0.05 * h
  curvePath([-0.45 * shoulders!, collarY], [0, topY + 0.12 * h], [0.45 * shoulders!, collarY])
  stroke(fadedAccent(0.3), 0.8)
  context.setLineDash([3, 3])
  linePath([0, topY + 0.08 * h], [0, waistY - 0.05 * h])
  stroke(fadedAccent(0.18))
  context.setLineDash([])
  drawAbdominals(pen, shape, topY + 0.25 * h, waistY - 0.08 * h)
}

function drawAbdominals(
  { linePath, stroke, curvePath }: Pen,
  shape: BoneShape,
  topY: number,
  bottomY: number,
) {
  const definition = shape.abDefinition! / 100
  if (!(definition > 0.05)) return
  const opacity = 0.25 + 0.4 * definition
  const rows = Math.floor(4 + 2 * definition)
  const rowHeight = (bottomY - topY) / rows
  const width = 0.5 * shape.waistWidth! * (0.6 + 0.6 * definition)
  for (let index = 0; index < rows; index++) {
    const y = topY + index * rowHeight
    for (const side of sides) {
      curvePath(
        [side * 0.5 * width, y],
        [side * 0.2 * width, y + 0.5 * rowHeight],
        [side * 0.5 * width, y + rowHeight],
      )
      stroke(fadedAccent(opacity), 1 + 0.8 * definition)
    }
    if (index === rows - 1) continue
    linePath([-0.4 * width, y + rowHeight], [0.4 * width, y + rowHeight])
    stroke(fadedAccent(0.6 * opacity), 0.7)
  }
  linePath([0, topY], [0, bottomY])
  stroke(fadedAccent(0.3 + 0.4 * definition), 1)
}

/**
 * Draws the pelvis. Its upper edge is as wide as the waist of the torso, so that both parts meet. The default width
 * is for poses without a torso.
 */
export function drawPelvis(
  { context, linePath, stroke }: Pen,
  { width, height: h, hipWidth: hips }: BoneShape,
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
  else stroke(fadedAccent(0.45), 1.6)
  context.beginPath()
  context.arc(0, 0.5 * h, 0.2 * hips!, 0, Math.PI)
  stroke(fadedAccent(0.25), 0.8)
  linePath([-0.5 * waist, -0.5 * h], [0.5 * waist, -0.5 * h])
  stroke(fadedAccent(0.45), 1.2)
}
