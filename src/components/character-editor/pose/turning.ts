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
 * Returns the ids of all bones below this one: its children, their children, and so on. Each bone is visited only
 * once, because the `parent` links of a stored pose may form a circle.
 */
function descendantIds(bones: Bones, id: string) {
  const foundIds = new Set<string>()
  const addChildren = (parent: string) => {
    for (const bone of bones)
      if (bone.parent === parent && bone.id !== id && !foundIds.has(bone.id)) {
        foundIds.add(bone.id)
        addChildren(bone.id)
      }
  }
  addChildren(id)
  return foundIds
}

function rotateAround<B extends Readonly<Bone>>(bone: B, { x, y }: Point, degrees: number): B {
  const radians = (degrees * Math.PI) / 180
  const [dx, dy] = [bone.x - x, bone.y - y]
  return {
    ...bone,
    x: x + dx * Math.cos(radians) - dy * Math.sin(radians),
    y: y + dx * Math.sin(radians) + dy * Math.cos(radians),
    angle: bone.angle + degrees,
  }
}

/** Turns a bone, within its limits, together with all its descendants. */
function rotateWithDescendants(bones: Bones, id: string, wantedAngle: number): Bones {
  const rotatedBone = bones.find((bone) => bone.id === id)
  if (!rotatedBone) return bones
  const [min, max] = angleLimitsOf(id)
  const angle = isJoint(rotatedBone)
    ? normalizeDegrees(wantedAngle)
    : Math.min(Math.max(wantedAngle, min), max)
  if (angle === rotatedBone.angle) return bones

  const delta = shortestTurn(angle - rotatedBone.angle)
  const followingIds = descendantIds(bones, id)
  // Tilting the pelvis (`lower_body`) should tilt the whole figure. The legs are in `followingIds`, because they are
  // attached to the pelvis. The upper body, head and arms are not, so they are added here.
  const upperBodyIds = id === 'lower_body' ? descendantIds(bones, 'upper_body').add('upper_body') : new Set()
  return bones.map((bone) => {
    if (bone === rotatedBone) return { ...bone, angle }
    if (followingIds.has(bone.id)) return rotateAround(bone, rotatedBone, delta)
    if (!upperBodyIds.has(bone.id)) return bone
    const leaning = rotateAround(bone, rotatedBone, delta)
    return isJoint(bone) ? { ...leaning, angle: normalizeDegrees(leaning.angle) } : leaning
  })
}

export function rotateBone(bones: Bones, id: string, wantedAngle: number, isSymmetric = false): Bones {
  const rotatedBones = rotateWithDescendants(bones, id, wantedAngle)
  const mirrorId = MIRROR_BONES.get(id)
  return isSymmetric && mirrorId && isRotatable({ id: mirrorId })
    ? rotateWithDescendants(rotatedBones, mirrorId, -wantedAngle)
    : rotatedBones
}

/**
 * Returns the bone that turns when the user drags the bone `id`. This is the dragged bone itself if it can be turned
 * and has another bone attached to it. Otherwise it is the nearest such bone above it: the hand turns the wrist.
 */
export function rotationTarget(bones: Bones, id: string) {
  const visitedIds = new Set<string>()
  let bone = bones.find((bone) => bone.id === id)
  while (bone && !visitedIds.has(bone.id)) {
    const { id, parent } = bone
    if (isRotatable(bone) && bones.some((other) => other.parent === id)) return bone
    visitedIds.add(id)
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
export function createAngleTracker(bone: Readonly<Bone>, start: Point) {
  const directionOf = ({ x, y }: Point) =>
    Math.hypot(x - bone.x, y - bone.y) < minDistance
      ? undefined
      : (Math.atan2(y - bone.y, x - bone.x) * 180) / Math.PI
  let lastDirection = directionOf(start)
  let wantedAngle = bone.angle
  return (point: Point) => {
    const direction = directionOf(point)
    if (lastDirection !== undefined && direction !== undefined)
      wantedAngle += shortestTurn(direction - lastDirection)
    lastDirection = direction
    return wantedAngle
  }
}
