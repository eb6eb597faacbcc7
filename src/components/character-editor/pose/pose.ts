import { MANNEQUIN_BONES, MIRROR_BONES, type Bone } from '../model/bones'
import { defaultParams, type BoneParams } from '../model/sliders'
import { rotateBone, type Bones } from './turning'

/** Never changed: every change makes a new one. */
export interface Pose {
  readonly bones: Bones
  readonly params: BoneParams
}

export const restPose: Pose = { bones: MANNEQUIN_BONES, params: defaultParams() }

/** Where a wide torso or pelvis puts the joints at its sides. */
const sideJoints: Record<string, { key: string; usual: number; joint: string }> = {
  upper_body: { key: 'shoulderWidth', usual: 55, joint: 'shoulder' },
  lower_body: { key: 'hipWidth', usual: 48, joint: 'hip' },
}

function spreadJoints(bones: Bones, id: string, key: string, value: number): Bones {
  const sides = sideJoints[id]
  if (sides?.key !== key) return bones
  const rest = (id: string) => MANNEQUIN_BONES.find((bone) => bone.id === id)!.x
  const { joint, usual } = sides
  return bones.map((bone) => {
    if (bone.id !== `${joint}_L` && bone.id !== `${joint}_R`) return bone
    const x = rest(bone.id)
    return { ...bone, x: x + (Math.sign(x) * (value - usual)) / 2 }
  })
}

/** One slider of a bone is moved; the one on the other side follows where it is wanted. */
export function shapeBone(
  { bones, params }: Pose,
  id: string,
  key: string,
  value: number,
  isSymmetric = false,
): Pose {
  if (key === 'angle') return { bones: rotateBone(bones, id, value, isSymmetric), params }
  const other = isSymmetric ? MIRROR_BONES.get(id) : undefined
  const shaped = [id, other].filter((id) => id !== undefined)
  return {
    bones: spreadJoints(bones, id, key, value),
    params: {
      ...params,
      ...Object.fromEntries(shaped.map((id) => [id, { ...params[id], [key]: value }])),
    },
  }
}

const numbers = ['x', 'y', 'width', 'height', 'angle'] as const
const blank = { name: '', parent: '', x: 0, y: 0, width: 10, height: 10, angle: 0 }

/**
 * The bones of a stored pose, in its order. What an entry lacks is as at rest; of doubled ones the first counts.
 * Undefined without any.
 */
export function readBones(stored: unknown): Bones | undefined {
  const found = new Map<string, Bone>()
  for (const entry of Array.isArray(stored) ? stored : []) {
    const id = typeof entry?.id === 'string' ? entry.id : ''
    if (!id || found.has(id)) continue
    const rest = MANNEQUIN_BONES.find((bone) => bone.id === id) ?? { ...blank, id, name: id }
    const bone = {
      ...rest,
      name: String(entry.name ?? rest.name),
      parent: String(entry.parent ?? rest.parent),
    }
    for (const key of numbers) {
      const value = parseFloat(entry[key])
      if (Number.isFinite(value)) bone[key] = value
    }
    found.set(id, bone)
  }
  return found.size ? [...found.values()] : undefined
}
