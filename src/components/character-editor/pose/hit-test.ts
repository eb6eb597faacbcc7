import { isJoint, type Bone } from '../model/bones'
import type { SliderValues } from '../model/sliders'
import type { Bones, Point } from './turning'

/** A tap this close to the edge of a bone still counts as a tap on the bone, since fingers are wider than bones. */
const fingerMargin = 12
/** If a tap hits no bone at all, it selects the nearest one within this distance. */
const maxDistance = 36

function isInside(bone: Readonly<Bone>, params: SliderValues[string] = {}, dx: number, dy: number) {
  if (bone.id === 'head') {
    const radiusX = (params.faceWidth || bone.width || 60) / 2 + fingerMargin
    const radiusY = (params.faceHeight || bone.height || 72) / 2 + fingerMargin
    return (dx / radiusX) ** 2 + (dy / radiusY) ** 2 <= 1.2
  }
  const radians = isJoint(bone) ? 0 : (-bone.angle * Math.PI) / 180
  const localX = dx * Math.cos(radians) - dy * Math.sin(radians)
  const localY = dx * Math.sin(radians) + dy * Math.cos(radians)
  return (
    Math.abs(localX) <= (params.width || bone.width || 10) / 2 + fingerMargin &&
    Math.abs(localY) <= (params.height || bone.height || 10) / 2 + fingerMargin
  )
}

function findNearest(bones: Bones, distance: (bone: Readonly<Bone>) => number) {
  let best: Readonly<Bone> | undefined
  for (const bone of bones) if (!best || distance(bone) < distance(best)) best = bone
  return best
}

/**
 * Returns the bone at a point of the figure. If there is none, returns the nearest bone, unless it is too far away.
 */
export function boneAt(bones: Bones, params: SliderValues, { x, y }: Point) {
  const tappedBone = findNearest(
    bones.filter((bone) => isInside(bone, params[bone.id], x - bone.x, y - bone.y)),
    (bone) => Math.abs(x - bone.x) + Math.abs(y - bone.y),
  )
  if (tappedBone) return tappedBone
  const distance = (bone: Readonly<Bone>) => Math.hypot(x - bone.x, y - bone.y)
  const nearestBone = findNearest(bones, distance)
  return nearestBone && distance(nearestBone) <= maxDistance ? nearestBone : undefined
}
