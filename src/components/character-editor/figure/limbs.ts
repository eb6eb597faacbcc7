import type { ShapedBone } from '../model/sliders'
import { accent, type Pen } from './pen'

/** The palm takes up 70% of the hand, and the sole 80% of the foot. No slider changes these proportions. */
const palmShare = 0.7
const soleShare = 0.8

/** Draws the details within the outline of a bone, such as muscles, fingers or the Adam's apple. */
export function drawLimb(pen: Pen, id: string, shape: ShapedBone) {
  if (id === 'neck') return drawLarynx(pen, shape)
  if (id.startsWith('hand_')) return drawHand(pen, shape)
  if (id.startsWith('foot_')) return drawFoot(pen, shape)
  if (shape.muscleTone! / 100 < 0.05) return
  if (id.startsWith('upper_arm_')) drawUpperArm(pen, shape)
  if (id.startsWith('forearm_')) drawForearm(pen, shape)
  if (id.startsWith('thigh_')) drawLeg(pen, shape, -0.05, 0.22, 0.18)
  if (id.startsWith('calf_')) drawLeg(pen, shape, 0.05, 0.2, 0.16)
}

function drawLarynx({ context, fill }: Pen, { height, adamApple }: ShapedBone) {
  context.beginPath()
  context.arc(0, -0.1 * height, 4 * (adamApple! / 100), 0, 2 * Math.PI)
  fill(accent(0.2))
}

function drawUpperArm(
  { ellipse, trace, fill, stroke }: Pen,
  { width: w, height: h, muscleTone }: ShapedBone,
) {
  const tone = muscleTone! / 100
  ellipse(0, -0.05 * h, 0.35 * w * (0.6 + 0.5 * tone), 0.2 * h * (0.5 + 0.6 * tone))
  fill(accent(0.08 + 0.25 * tone))
  ellipse(0, -0.05 * h, 0.3 * w * (0.5 + 0.5 * tone), 0.15 * h * (0.5 + 0.5 * tone))
  stroke(accent(0.2 + 0.4 * tone), 1 + tone)
  const fibreDistance = 0.25 * w * (0.5 + 0.5 * tone)
  for (const column of [-1, 0, 1]) {
    trace([1.2 * column * fibreDistance, -0.18 * h], [0.8 * column * fibreDistance, 0.05 * h])
    stroke(accent(0.1 + 0.25 * tone), 0.7)
  }
}

function drawForearm({ ellipse, fill, stroke }: Pen, { width: w, height: h, muscleTone }: ShapedBone) {
  const tone = muscleTone! / 100
  ellipse(0, -0.2 * h, 0.3 * w * (0.5 + 0.3 * tone), 0.1 * h * (0.5 + 0.4 * tone))
  fill(accent(0.04 + 0.12 * tone))
  ellipse(0, -0.2 * h, 0.25 * w * (0.5 + 0.3 * tone), 0.08 * h * (0.5 + 0.4 * tone))
  stroke(accent(0.15 + 0.3 * tone), 0.8 + 0.5 * tone)
}

/**
 * Draws the muscle of a thigh or a calf as two rings. `middle` is the position of their centre, `outer` and `inner`
 * are their lengths, all as fractions of the height of the bone.
 */
function drawLeg(
  { ellipse, fill, stroke }: Pen,
  { width: w, height: h, muscleTone }: ShapedBone,
  middle: number,
  outer: number,
  inner: number,
) {
  const tone = muscleTone! / 100
  ellipse(0, middle * h, 0.35 * w * (0.6 + 0.5 * tone), outer * h * (0.5 + 0.6 * tone))
  fill(accent(0.06 + 0.2 * tone))
  ellipse(0, middle * h, 0.3 * w * (0.5 + 0.5 * tone), inner * h * (0.5 + 0.5 * tone))
  stroke(accent(0.2 + 0.35 * tone), 1 + tone)
}

function drawHand({ trace, stroke }: Pen, { width: w, height: h, fingerLength }: ShapedBone) {
  for (const finger of [-1, 0, 1]) {
    trace([0.25 * finger * w, 0.1 * h], [0.25 * finger * w, 0.1 * h + (fingerLength! / 28) * h * 0.6])
    stroke(accent(0.2), 1)
  }
  trace([-0.5 * palmShare * w, 0.35 * h], [0.5 * palmShare * w, 0.35 * h])
  stroke(accent(0.15))
}

function drawFoot({ context, bend, stroke }: Pen, { width: w, height: h, archHeight }: ShapedBone) {
  bend([-0.2 * w, 0.1 * h], [0, 0.1 * h - (archHeight! / 80) * h * 0.4], [0.2 * w, 0.1 * h])
  stroke(accent(0.2))
  context.strokeStyle = accent(0.12)
  context.strokeRect(-0.5 * soleShare * w, -0.5 * soleShare * h, soleShare * w, soleShare * h)
}
