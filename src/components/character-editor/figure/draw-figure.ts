import type { Bone } from '../model/bones'
import type { SliderValues, BoneShape } from '../model/sliders'
import { drawFace } from './face'
import { drawBoneDetails } from './limbs'
import { ACCENT, fadedAccent, penOn, roundedRectPath, type Pen } from './pen'
import { drawPelvis, drawTorso } from './torso'

export interface FigureOptions {
  /** The size of the canvas in CSS pixels. */
  width: number
  height: number
  scale?: number
  offsetX?: number
  offsetY?: number
  bones?: readonly Bone[]
  params?: SliderValues
  selectedId?: string
  /** Bones for which this returns true are drawn as diamonds. */
  isJoint?: (bone: Bone) => boolean
}

export function drawFigure(
  context: CanvasRenderingContext2D,
  {
    width,
    height,
    scale = 1,
    offsetX = 0,
    offsetY = 0,
    bones = [],
    params = {},
    selectedId,
    isJoint = () => false,
  }: FigureOptions,
) {
  const pen = penOn(context)
  const shapeOf = (bone: Bone): BoneShape => ({
    width: bone.width,
    height: bone.height,
    ...params[bone.id],
  })
  const torso = bones.find(({ id }) => id === 'upper_body')
  const waist = torso && shapeOf(torso).waistWidth

  context.clearRect(0, 0, width, height)
  context.save()
  context.translate(width / 2 + offsetX, height / 2 + offsetY)
  context.scale(scale, scale)
  drawChain(pen, bones, selectedId)
  drawLinks(pen, bones)

  for (const bone of bones) {
    const isSelected = bone.id === selectedId
    const shape = shapeOf(bone)
    const isUpright = isJoint(bone) || bone.id === 'head'
    const radians = isUpright ? 0 : (bone.angle * Math.PI) / 180
    context.save()
    context.translate(bone.x, bone.y)
    context.rotate(radians)
    if (bone.id === 'head') drawFace(pen, shape, isSelected)
    else if (isJoint(bone)) drawDiamond(pen, shape, isSelected)
    else if (bone.id === 'upper_body') drawTorso(pen, shape, isSelected)
    else if (bone.id === 'lower_body') drawPelvis(pen, shape, waist, isSelected)
    else {
      drawBox(pen, shape, isSelected)
      drawBoneDetails(pen, bone.id, shape)
    }
    if (!isJoint(bone)) drawCross(pen, isSelected)
    context.restore()

    if (!isSelected) continue
    const nameDistance = bone.id === 'head' ? shape.faceHeight! * 0.55 + 10 : shape.height / 2 + 12
    context.fillStyle = ACCENT
    // Divided by `scale`, so that the name has the same size on the screen however far the user has zoomed in.
    context.font = `bold ${11 / scale}px sans-serif`
    context.textAlign = 'center'
    context.fillText(
      bone.name,
      bone.x - Math.sin(radians) * nameDistance,
      bone.y - Math.cos(radians) * nameDistance,
    )
  }
  context.restore()
}

/** Draws a thick line from the selected bone through the bones that follow it, down to a hand, a foot or the head. */
function drawChain({ linePath, stroke }: Pen, bones: readonly Bone[], selectedId: string | undefined) {
  // The `parent` links of a stored pose may form a circle, so no bone is visited twice.
  const passed = new Set<Bone>()
  let bone = bones.find(({ id }) => id === selectedId)
  while (bone && !passed.has(bone)) {
    passed.add(bone)
    const { id, x, y } = bone
    const next = bones.find(({ parent }) => parent === id)
    if (next) {
      linePath([x, y], [next.x, next.y])
      stroke(fadedAccent(0.35), 3)
    }
    bone = next
  }
}

function drawLinks({ linePath, stroke }: Pen, bones: readonly Bone[]) {
  const bonesById = new Map(bones.map((bone) => [bone.id, bone]))
  for (const { parent, x, y } of bones) {
    const from = bonesById.get(parent)
    if (!from) continue
    linePath([from.x, from.y], [x, y])
    stroke(fadedAccent(0.18), 1.5)
  }
}

function drawDiamond(
  { context, linePath, fill, stroke }: Pen,
  { width, height }: BoneShape,
  isSelected: boolean,
) {
  const halfSize = 0.6 * Math.max(width, height)
  linePath([0, -halfSize], [halfSize, 0], [0, halfSize], [-halfSize, 0])
  context.closePath()
  fill(fadedAccent(isSelected ? 0.5 : 0.25))
  if (isSelected) stroke(ACCENT, 2)
  else stroke(fadedAccent(0.4), 1)
}

function drawBox({ context, fill, stroke }: Pen, { width, height }: BoneShape, isSelected: boolean) {
  roundedRectPath(context, -width / 2, -height / 2, width, height, 4)
  fill(fadedAccent(isSelected ? 0.15 : 0.06))
  if (isSelected) stroke(ACCENT, 2.5)
  else stroke(fadedAccent(0.3), 1.5)
}

function drawCross({ linePath, stroke }: Pen, isSelected: boolean) {
  linePath([-3, 0], [3, 0])
  stroke(fadedAccent(isSelected ? 0.4 : 0.15), 1)
  linePath([0, -3], [0, 3])
  stroke(fadedAccent(isSelected ? 0.4 : 0.15), 1)
}
