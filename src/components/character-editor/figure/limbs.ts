import type { BoneShape } from '../model/sliders'
import { fadedAccent, type Pen } from './pen'

/** The palm takes up 70% of the hand, and the sole 80% of the foot. No slider changes these proportions. */
const palmShare = 0.7
const soleShare = 0.8

/** Draws the details within the outline of a bone, such as muscles, fingers or the Adam's apple. */
export function drawBoneDetails(pen: Pen, id: string, shape: BoneShape) {
  if (id === 'neck') return drawLarynx(pen, shape)
  if (id.startsWith('hand_')) return drawHand(pen, shape)
  if (id.startsWith('foot_')) return drawFoot(pen, shape)
  if (shape.muscleTone! / 100 < 0.05) return
  if (id.startsWith('upper_arm_')) drawUpperArm(pen, shape)
  if (id.startsWith('forearm_')) drawForearm(pen, shape)
  if (id.startsWith('thigh_')) drawLegMuscle(pen, shape, -0.05, 0.22, 0.18)
  if (id.startsWith('calf_')) drawLegMuscle(pen, shape, 0.05, 0.2, 0.16)
}

function drawLarynx({ context, fill }: Pen, { height, adamApple }: BoneShape) {
  context.beginPath()
  context.arc(0, -0.1 * height, 4 * (adamApple! / 100), 0, 2 * Math.PI)
  fill(fadedAccent(0.2))
}

function drawUpperArm(
  { ellipsePath, linePath, fill, stroke }: Pen,
  { width: w, height: h, muscleTone }: BoneShape,
) {
  const tone = muscleTone! / 100
  ellipsePath(0, -0.05 * h, 0.35 * w * (0.6 + 0.5 * tone), 0.2 * h * (0.5 + 0.6 * tone))
  fill(fadedAccent(0.08 + 0.25 * tone))
  ellipsePath(0, -0.05 * h, 0.3 * w * (0.5 + 0.5 * tone), 0.15 * h * (0.5 + 0.5 * tone))
  stroke(fadedAccent(0.2 + 0.4 * tone), 1 + tone)
  const fibreDistance = 0.25 * w * (0.5 + 0.5 * tone)
  for (const column of [-1, 0, 1]) {
    linePath([1.2 * column * fibreDistance, -0.18 * h], [0.8 * column * fibreDistance, 0.05 * h])
    stroke(fadedAccent(0.1 + 0.25 * tone), 0.7)
  }
}

function drawForearm({ ellipsePath, fill, stroke }: Pen, { width: w, height: h, muscleTone }: BoneShape) {
  const tone = muscleTone! / 100
  ellipsePath(0, -0.2 * h, 0.3 * w * (0.5 + 0.3 * tone), 0.1 * h * (0.5 + 0.4 * tone))
  fill(fadedAccent(0.04 + 0.12 * tone))
  ellipsePath(0, -0.2 * h, 0.25 * w * (0.5 + 0.3 * tone), 0.08 * h * (0.5 + 0.4 * tone))
  stroke(fadedAccent(0.15 + 0.3 * tone), 0.8 + 0.5 * tone)
}

/**
 * Draws the muscle of a thigh or a calf: a filled ellipse, and the outline of a smaller one within it. `middle` is
 * the position of their centre, `outer` and `inner` are their vertical radii. All three are fractions of the bone's
 * height.
 */
function drawLegMuscle(
  { ellipsePath, fill, stroke }: Pen,
  { width: w, height: h, muscleTone }: BoneShape,
  middle: number,
  outer: number,
  inner: number,
) {
  const tone = muscleTone! / 100
  ellipsePath(0, middle * h, 0.35 * w * (0.6 + 0.5 * tone), outer * h * (0.5 + 0.6 * tone))
  fill(fadedAccent(0.06 + 0.2 * tone))
  ellipsePath(0, middle * h, 0.3 * w * (0.5 + 0.5 * tone), inner * h * (0.5 + 0.5 * tone))
  stroke(fadedAccent(0.2 + 0.35 * tone), 1 + tone)
}

function drawHand({ linePath, stroke }: Pen, { width: w, height: h, fingerLength }: BoneShape) {
  for (const finger of [-1, 0, 1]) {
    linePath([0.25 * finger * w, 0.1 * h], [0.25 * finger * w, 0.1 * h + (fingerLength! / 28) * h * 0.6])
    stroke(fadedAccent(0.2), 1)
  }
  linePath([-0.5 * palmShare * w, 0.35 * h], [0.5 * palmShare * w, 0.35 * h])
  stroke(fadedAccent(0.15))
}

function drawFoot({ context, curvePath, stroke }: Pen, { width: w, height: h, archHeight }: BoneShape) {
  curvePath([-0.2 * w, 0.1 * h], [0, 0.1 * h - (archHeight! / 80) * h * 0.4], [0.2 * w, 0.1 * h])
  stroke(fadedAccent(0.2))
  context.strokeStyle = fadedAccent(0.12)
  context.strokeRect(-0.5 * soleShare * w, -0.5 * soleShare * h, soleShare * w, soleShare * h)
}
