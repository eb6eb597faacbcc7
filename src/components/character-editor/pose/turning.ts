import { isJoint, isRotatable, limitsOf, MIRROR_BONES, type Bone } from '../model/bones'

export type Bones = readonly Readonly<Bone>[]

export interface Point {
  x: number
  y: number
}

/** From 0 up to 360. */
export const inCircle = (degrees: number) => ((degrees % 360) + 360) % 360
/** The same turn the shorter way round. */
const shortest = (degrees: number) => inCircle(degrees + 180) - 180

/** All bones that hang on one, however a stored pose links them. */
function below(bones: Bones, id: string) {
  const found = new Set<string>()
  const look = (parent: string) => {
    for (const bone of bones)
      if (bone.parent === parent && bone.id !== id && !found.has(bone.id)) {
        found.add(bone.id)
        look(bone.id)
      }
  }
  look(id)
  return found
}

function turnAbout<B extends Readonly<Bone>>(bone: B, { x, y }: Point, degrees: number): B {
  const turn = (degrees * Math.PI) / 180
  const [dx, dy] = [bone.x - x, bone.y - y]
  return {
    ...bone,
    x: x + dx * Math.cos(turn) - dy * Math.sin(turn),
    y: y + dx * Math.sin(turn) + dy * Math.cos(turn),
    angle: bone.angle + degrees,
  }
}

/** Turns one bone as far as it goes, and all that hangs on it. */
function turnTo(bones: Bones, id: string, wanted: number): Bones {
  const turned = bones.find((bone) => bone.id === id)
  if (!turned) return bones
  const [min, max] = limitsOf(id)
  const angle = isJoint(turned) ? inCircle(wanted) : Math.min(Math.max(wanted, min), max)
  if (angle === turned.angle) return bones

  const delta = shortest(angle - turned.angle)
  const followers = below(bones, id)
  // The whole figure leans with its pelvis.
  const others = id === 'lower_body' ? below(bones, 'upper_body').add('upper_body') : new Set()
  return bones.map((bone) => {
    if (bone === turned) return { ...bone, angle }
    if (followers.has(bone.id)) return turnAbout(bone, turned, delta)
    if (!others.has(bone.id)) return bone
    const leaning = turnAbout(bone, turned, delta)
    return isJoint(bone) ? { ...leaning, angle: inCircle(leaning.angle) } : leaning
  })
}

export function rotateBone(bones: Bones, id: string, wanted: number, isSymmetric = false): Bones {
  const turned = turnTo(bones, id, wanted)
  const other = MIRROR_BONES.get(id)
  return isSymmetric && other && isRotatable({ id: other }) ? turnTo(turned, other, -wanted) : turned
}

/** What a finger on a bone turns: the bone, or the nearest one above it that can. */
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

/** Right at the middle of a bone, the slightest move would spin it. */
const tooNear = 6

/** Takes the places of a finger that goes around a bone, and tells the angle that it wants. */
export function followAround(bone: Readonly<Bone>, start: Point) {
  const directionOf = ({ x, y }: Point) =>
    Math.hypot(x - bone.x, y - bone.y) < tooNear
      ? undefined
      : (Math.atan2(y - bone.y, x - bone.x) * 180) / Math.PI
  let last = directionOf(start)
  let wanted = bone.angle
  return (point: Point) => {
    const direction = directionOf(point)
    if (last !== undefined && direction !== undefined) wanted += shortest(direction - last)
    last = direction
    return wanted
  }
}
