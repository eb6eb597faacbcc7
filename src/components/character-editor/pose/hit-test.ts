import { isJoint, type Bone } from '../model/bones'
import type { BoneParams } from '../model/sliders'
import type { Bones, Point } from './turning'

/** A tap this close to the edge of a bone still counts as a tap on the bone, since fingers are wider than bones. */
const fingerMargin = 12
/** If a tap hits no bone at all, it selects the nearest one within this distance. */
const maxDistance = 36

function isInside(bone: Readonly<Bone>, params: BoneParams[string] = {}, dx: number, dy: number) {
  if (bone.id === 'head') {
    const across = (params.faceWidth || bone.width || 60) / 2 + fingerMargin
    const down = (params.faceHeight || bone.height || 72) / 2 + fingerMargin
    return (dx / across) ** 2 + (dy / down) ** 2 <= 1.2
  }
  const turn = isJoint(bone) ? 0 : (-bone.angle * Math.PI) / 180
  const across = dx * Math.cos(turn) - dy * Math.sin(turn)
  const down = dx * Math.sin(turn) + dy * Math.cos(turn)
  return (
    Math.abs(across) <= (params.width || bone.width || 10) / 2 + fingerMargin &&
    Math.abs(down) <= (params.height || bone.height || 10) / 2 + fingerMargin
  )
}

/** Returns the bone with the smallest distance. If several are equally close, the first one is returned. */
function nearest(bones: Bones, distance: (bone: Readonly<Bone>) => number) {
  let best: Readonly<Bone> | undefined
  for (const bone of bones) if (!best || distance(bone) < distance(best)) best = bone
  return best
}

/**
 * Returns the bone at a point of the figure. If there is none, returns the nearest bone, unless it is too far away.
 */
export function boneAt(bones: Bones, params: BoneParams, { x, y }: Point) {
  const hit = nearest(
    bones.filter((bone) => isInside(bone, params[bone.id], x - bone.x, y - bone.y)),
    (bone) => Math.abs(x - bone.x) + Math.abs(y - bone.y),
  )
  if (hit) return hit
  const distance = (bone: Readonly<Bone>) => Math.hypot(x - bone.x, y - bone.y)
  const near = nearest(bones, distance)
  return near && distance(near) <= maxDistance ? near : undefined
}
