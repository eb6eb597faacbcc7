import { isJoint, isRotatable, angleLimitsOf, MIRROR_BONES, type Bone } from '../model/bones'

export type Bones = readonly Readonly<Bone>[]

export interface Point {
  x: number
  y: number
}

/** Converts an angle to the range from 0 to 360, without 360 itself. */
export const normalizeDegrees = (degrees: number) => ((degrees % 360) + 360) % 360
/** Returns the same rotation the shorter way round: 270 degrees become -90. */
const shortestTurn = (degrees: number) => normalizeDegrees(degrees + 180) - 180

/**
 * Returns the ids of all bones that follow this one, directly or through other bones. Each bone is visited only once,
 * because the `parent` links of a stored pose may form a circle.
 */
function descendantIds(bones: Bones, id: string) {
  const found = new Set<string>()
  const addChildren = (parent: string) => {
    for (const bone of bones)
      if (bone.parent === parent && bone.id !== id && !found.has(bone.id)) {
        found.add(bone.id)
        addChildren(bone.id)
      }
  }
  addChildren(id)
  return found
}

function rotateAround<B extends Readonly<Bone>>(bone: B, { x, y }: Point, degrees: number): B {
  const turn = (degrees * Math.PI) / 180
  const [dx, dy] = [bone.x - x, bone.y - y]
  return {
    ...bone,
    x: x + dx * Math.cos(turn) - dy * Math.sin(turn),
    y: y + dx * Math.sin(turn) + dy * Math.cos(turn),
    angle: bone.angle + degrees,
  }
}

/** Turns a bone, within its limits, together with all bones that follow it. */
function rotateWithFollowers(bones: Bones, id: string, wanted: number): Bones {
  const turned = bones.find((bone) => bone.id === id)
  if (!turned) return bones
  const [min, max] = angleLimitsOf(id)
  const angle = isJoint(turned) ? normalizeDegrees(wanted) : Math.min(Math.max(wanted, min), max)
  if (angle === turned.angle) return bones

  const delta = shortestTurn(angle - turned.angle)
  const followerIds = descendantIds(bones, id)
  // Tilting the pelvis tilts the whole figure. The torso is no follower of the pelvis, so it has to be turned
  // separately.
  const leaningIds = id === 'lower_body' ? descendantIds(bones, 'upper_body').add('upper_body') : new Set()
  return bones.map((bone) => {
    if (bone === turned) return { ...bone, angle }
    if (followerIds.has(bone.id)) return rotateAround(bone, turned, delta)
    if (!leaningIds.has(bone.id)) return bone
    const leaning = rotateAround(bone, turned, delta)
    return isJoint(bone) ? { ...leaning, angle: normalizeDegrees(leaning.angle) } : leaning
  })
}

export function rotateBone(bones: Bones, id: string, wanted: number, isSymmetric = false): Bones {
  const turned = rotateWithFollowers(bones, id, wanted)
  const other = MIRROR_BONES.get(id)
  return isSymmetric && other && isRotatable({ id: other })
    ? rotateWithFollowers(turned, other, -wanted)
    : turned
}

/**
 * Returns the bone that turns when the user drags the bone `id`: that bone itself or, if it cannot be turned, the
 * nearest one that it follows.
 */
export function rotationTarget(bones: Bones, id: string) {
  const passed = new Set<string>()
  let bone = bones.find((bone) => bone.id === id)
  while (bone && !passed.has(bone.id)) {
    const { id, parent } = bone
    if (isRotatable(bone) && bones.some((other) => other.parent === id)) return bone
    passed.add(id)
    bone = bones.find((other) => other.id === parent)
  }
  return undefined
}

/** Movements closer than this to the centre of a bone are ignored, because the slightest one would spin the bone. */
const minDistance = 6

/**
 * Tracks a finger that circles around a bone. Returns a function that takes the next position of the finger and
 * returns the angle to which the bone should turn.
 */
export function trackWantedAngle(bone: Readonly<Bone>, start: Point) {
  const directionOf = ({ x, y }: Point) =>
    Math.hypot(x - bone.x, y - bone.y) < minDistance
      ? undefined
      : (Math.atan2(y - bone.y, x - bone.x) * 180) / Math.PI
  let last = directionOf(start)
  let wanted = bone.angle
  return (point: Point) => {
    const direction = directionOf(point)
    if (last !== undefined && direction !== undefined) wanted += shortestTurn(direction - last)
    last = direction
    return wanted
  }
}
