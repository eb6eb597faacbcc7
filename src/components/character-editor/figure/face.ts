import type { BoneShape } from '../model/sliders'
import { ACCENT, fadedAccent, type Pen } from './pen'

const sides = [-1, 1]
/** Used if a face has no `mouthHeight`. No slider sets this value, but stored faces may contain it. */
const usualMouthHeight = 90

/** Half the width and half the height of the face. The size and position of all features depend on them. */
interface HalfSize {
  hw: number
  hh: number
}

/** Draws the head with its face, ears and hair around the point 0, 0. */
export function drawFace(pen: Pen, face: BoneShape, isSelected: boolean) {
  const size = { hw: face.faceWidth! * 0.5, hh: face.faceHeight! * 0.5 }
  drawHead(pen, face, size, isSelected)
  const eyes = drawEyes(pen, face, size)
  drawBrows(pen, face, size, eyes)
  const nose = drawNose(pen, face, size, eyes)
  drawMouth(pen, face, size, nose)
  drawEars(pen, face, size)
  drawHair(pen, face, size)
}

function drawHead(
  { context, linePath, ellipsePath, fill, stroke }: Pen,
  face: BoneShape,
  { hw, hh }: HalfSize,
  isSelected: boolean,
) {
  const templeX = 0.75 * hw + (face.templeWidth! / 100) * hw * 0.3
  const jawX = (face.jawWidth! / 70) * hw * 0.95
  const fullness = ((face.faceRoundness! + face.cheekFullness!) / 120) * hw * 0.2
  const cheekX = hw + (face.cheekbone! / 60) * hw * 0.15 + fullness
  const foreheadY = -hh + (face.forehead! / 60) * hh * 0.35
  const chinY = 0.55 * hh + (face.chinPoint! / 45) * hh * 0.2 + (face.chinHeight! / 35) * hh * 0.15
  const chinX = Math.max(0.15 * jawX, 1.5)
  const bulge = (face.faceRoundness! / 100) * hw * 0.2
  const upperX = 0.9 * hw + bulge
  const middleX = hw + bulge
  const lowerX = 1.05 * hw + bulge

  context.beginPath()
  context.moveTo(0, -hh)
  context.bezierCurveTo(0.5 * templeX, -hh, upperX, foreheadY, middleX, -0.05 * hh)
  context.bezierCurveTo(lowerX, 0.15 * hh, cheekX, 0.35 * hh, jawX, 0.55 * hh)
  context.bezierCurveTo(0.5 * jawX, 0.62 * hh, 2 * chinX, chinY, 0, chinY)
  context.bezierCurveTo(-2 * chinX, chinY, -0.5 * jawX, 0.62 * hh, -jawX, 0.55 * hh)
  context.bezierCurveTo(-cheekX, 0.35 * hh, -lowerX, 0.15 * hh, -middleX, -0.05 * hh)
  context.bezierCurveTo(-upperX, foreheadY, -0.5 * templeX, -hh, 0, -hh)
  context.closePath()
  fill(fadedAccent(isSelected ? 0.12 : 0.05))
  if (isSelected) stroke(ACCENT, 2.5)
  else stroke(fadedAccent(0.45), 1.8)

  const hairlineY = foreheadY + 0.3 * (hh + foreheadY)
  linePath([-0.35 * hw, hairlineY], [0.35 * hw, hairlineY])
  stroke(fadedAccent(0.18), 1)
  for (const side of sides) {
    const radius = Math.max(2, 0.04 * hw)
    ellipsePath(side * 0.85 * cheekX, 0.25 * hh, radius, radius)
    fill(fadedAccent(0.12))
  }
  const cheekFullness = face.cheekFullness! / 100
  if (cheekFullness > 0.1)
    for (const side of sides) {
      ellipsePath(
        side * 0.45 * cheekX,
        0.15 * hh,
        0.18 * cheekX * cheekFullness,
        0.12 * cheekX * cheekFullness,
        side * -0.2,
      )
      fill(fadedAccent(0.04 + 0.12 * cheekFullness))
    }
  linePath([jawX, 0.55 * hh], [0.4 * jawX, 0.62 * hh], [-0.4 * jawX, 0.62 * hh], [-jawX, 0.55 * hh])
  stroke(fadedAccent(0.15), 1)
}

interface Eyes {
  y: number
  radiusX: number
  radiusY: number
}

function drawEyes({ ellipsePath, fill, stroke }: Pen, face: BoneShape, { hw, hh }: HalfSize): Eyes {
  const y = -0.05 * hh + (face.eyeHeight! / 25) * hh * 0.18
  const distance = (face.eyeDistance! / 50) * hw * 1.1
  const lidHeaviness = face.eyeLidHeaviness! / 100
  const size = (face.eyeSize! / 35) * hw * 0.12
  const radiusX = Math.max(2, size * (0.6 + (face.eyeShape! / 100) * 0.8))
  const radiusY = Math.max(1.5, size * (1 - 0.45 * lidHeaviness))
  const pupilRadius = Math.max(1, (face.pupilSize! / 25) * Math.min(radiusX, radiusY) * 0.5)
  const slit = face.pupilShape! / 100
  const fold = face.doubleEyelid! / 100

  for (const side of sides) {
    const x = (side * distance) / 2
    const tilt = ((-side * face.eyeSlant!) / 25) * (Math.PI / 4)
    ellipsePath(x, y, radiusX, radiusY, tilt)
    stroke(fadedAccent(0.3), 0.8)
    if (lidHeaviness > 0.1) {
      ellipsePath(x, y - 0.35 * radiusY, 0.9 * radiusX, radiusY * (0.25 + 0.25 * lidHeaviness), tilt)
      fill(fadedAccent(0.06 + 0.18 * lidHeaviness))
    }
    ellipsePath(x, y, pupilRadius * (1 - 0.5 * slit), pupilRadius * (1 + 0.5 * slit), tilt)
    fill(fadedAccent(0.55))
    if (fold > 0.1) {
      ellipsePath(x, y - 0.35 * radiusY, 0.85 * radiusX, 0.3 * radiusY, tilt, 1.1 * Math.PI, 1.9 * Math.PI)
      stroke(fadedAccent(0.15 + 0.4 * fold), 0.6 + 0.5 * fold)
    }
  }
  return { y, radiusX, radiusY }
}

function drawBrows({ curvePath, stroke }: Pen, face: BoneShape, { hw, hh }: HalfSize, eyes: Eyes) {
  const distance = (face.browDistance! / 50) * hw
  const y = eyes.y - eyes.radiusY - 0.04 * hh - (face.browThickness! / 18) * hh * 0.02
  const length = 2 * Math.max(eyes.radiusX, eyes.radiusY)
  const slope = Math.sin((face.browAngle! * Math.PI) / 180) * length
  const arch = (face.browShape! / 100) * length
  for (const side of sides) {
    const x = (side * distance) / 2
    const outerY = y + 0.15 * slope + 0.15 * arch
    const innerY = y + 0.15 * slope + 0.05 * arch
    curvePath(
      [x - 0.4 * length, side < 0 ? outerY : innerY],
      [x, y - 0.15 * slope - 0.25 * arch],
      [x + 0.4 * length, side < 0 ? innerY : outerY],
    )
    stroke(fadedAccent(0.35), Math.max(1, 1 + face.browThickness! / 10))
  }
}

interface Nose {
  y: number
  width: number
}

function drawNose(
  { context, linePath, ellipsePath, stroke }: Pen,
  face: BoneShape,
  { hw, hh }: HalfSize,
  eyes: Eyes,
): Nose {
  const y = eyes.y + 0.1 * hh + (face.noseLength! / 45) * hh * 0.22 + (face.noseHeight! / 40) * hh * 0.08
  const width = Math.max(1, (face.noseWidth! / 30) * hw * 0.12)
  const nostril = Math.max(1, (face.nostrilSize! / 25) * hw * 0.08)
  const tipWidth = width * (1 + (face.noseTipWidth! / 40) * 0.8)
  const tipLift = (face.noseNostrilAngle! / 30) * hh * 0.06
  const rootY = eyes.y + 0.5 * eyes.radiusY

  linePath([0, rootY], [0, y])
  stroke(fadedAccent(0.3), 1)
  linePath([-width, y], [width, y], [0, y + 0.8 * width - tipLift])
  context.closePath()
  stroke(fadedAccent(0.3), 1)
  linePath([0, rootY], [0, rootY - (face.noseBridge! / 40) * hh * 0.06])
  stroke(fadedAccent(0.3), 1)
  ellipsePath(0, y + 0.6 * width - 0.3 * tipLift, 0.4 * tipWidth, 0.25 * tipWidth)
  stroke(fadedAccent(0.25))
  for (const side of sides) {
    ellipsePath(side * nostril, y + 0.2 * nostril, 0.6 * nostril, 0.4 * nostril, side * -0.3)
    stroke(fadedAccent(0.2))
  }
  return { y, width }
}

function drawMouth(pen: Pen, face: BoneShape, { hw, hh }: HalfSize, nose: Nose) {
  const { linePath, curvePath, stroke } = pen
  const y = nose.y + 0.08 * hh + ((face.mouthHeight ?? usualMouthHeight) / 25) * hh * 0.05
  const width = (face.mouthWidth! / 45) * hw * 0.55
  const cornerLift = (face.smileFrown! / 30) * hh * 0.06
  const shape = (face.mouthShape! / 100) * hh
  const upperLip = Math.max(0.3, (face.upperLipThickness! / 100) * hh * 0.035)
  const lowerLip = Math.max(0.3, (face.lowerLipThickness! / 100) * hh * 0.04)
  const left: [number, number] = [-width / 2, y - 0.2 * cornerLift]
  const right: [number, number] = [width / 2, y - 0.2 * cornerLift]

  curvePath(left, [0, y + 0.2 * cornerLift + shape * 0.005], right)
  stroke(fadedAccent(0.45), 1)
  drawLip(pen, left, right, 0.2 * width, y - shape * 0.02 - 1.5 * upperLip, y - upperLip)
  drawLip(pen, left, right, 0.2 * width, y + shape * 0.02 + 1.5 * lowerLip, y + lowerLip)
  linePath([0, y - upperLip - 2], [0, nose.y + 0.2 * nose.width])
  stroke(fadedAccent(0.12), 0.6)
}

/**
 * Draws the upper or the lower lip as two curves that meet in the middle of the mouth. The control point of the right
 * curve is at `bendX`, `bendY`. The left curve is its mirror image.
 */
function drawLip(
  { context, fill, stroke }: Pen,
  left: [number, number],
  right: [number, number],
  bendX: number,
  bendY: number,
  middleY: number,
) {
  context.beginPath()
  context.moveTo(...left)
  context.quadraticCurveTo(-bendX, bendY, 0, middleY)
  context.quadraticCurveTo(bendX, bendY, ...right)
  context.closePath()
  fill(fadedAccent(0.14))
  stroke(fadedAccent(0.3))
}

function drawEars({ ellipsePath, stroke }: Pen, face: BoneShape, { hw, hh }: HalfSize) {
  const size = Math.max(1.5, (face.earSize! / 30) * hh * 0.12)
  for (const side of sides) {
    ellipsePath(
      side * (hw + 0.3 * size),
      0,
      0.5 * size,
      1.6 * size,
      (-side * face.earAttachment! * 0.6) / 100,
    )
    stroke(fadedAccent(0.2), 1)
  }
}

function drawHair({ context, fill, stroke }: Pen, face: BoneShape, { hw, hh }: HalfSize) {
  const length = (face.hairLength! / 60) * hh
  const volume = (face.hairVolume! / 60) * hw
  if (!(length > 1)) return
  const crown = () => {
    context.beginPath()
    context.moveTo(-hw, -0.3 * hh)
    context.bezierCurveTo(
      -hw - volume,
      -0.5 * hh,
      -hw - 0.8 * volume,
      -hh - 0.3 * length,
      0,
      -hh - 0.4 * length,
    )
    context.bezierCurveTo(hw + 0.8 * volume, -hh - 0.3 * length, hw + volume, -0.5 * hh, hw, -0.3 * hh)
  }
  crown()
  stroke(fadedAccent(0.35), 1.2)
  crown()
  context.lineTo(hw, -0.5 * hh)
  context.lineTo(-hw, -0.5 * hh)
  context.closePath()
  fill(fadedAccent(0.03 + (volume / hw) * 0.08))
}
