import { MANNEQUIN_BONES, MIRROR_BONES, type Bone } from '../model/bones'
import { defaultSliderValues, type SliderValues } from '../model/sliders'
import { rotateBone, type Bones } from './turning'

/**
 * The bones of the figure and the values of their sliders. A pose is never modified: each change creates a new one,
 * so that the user can undo it.
 */
export interface Pose {
  readonly bones: Bones
  /** The values of the sliders. The device stores poses, so this field has to keep its name. */
  readonly params: SliderValues
}

export const restPose: Pose = { bones: MANNEQUIN_BONES, params: defaultSliderValues() }

/** The sliders that also move joints: wider shoulders or hips push the joints on both sides outwards. */
const spreadingSliders: Record<string, { key: string; restWidth: number; joint: string }> = {
  upper_body: { key: 'shoulderWidth', restWidth: 55, joint: 'shoulder' },
  lower_body: { key: 'hipWidth', restWidth: 48, joint: 'hip' },
}

function spreadJoints(bones: Bones, id: string, sliderKey: string, value: number): Bones {
  const spreadingSlider = spreadingSliders[id]
  if (spreadingSlider?.key !== sliderKey) return bones
  const restX = (id: string) => MANNEQUIN_BONES.find((bone) => bone.id === id)!.x
  const { joint, restWidth } = spreadingSlider
  return bones.map((bone) => {
    if (bone.id !== `${joint}_L` && bone.id !== `${joint}_R`) return bone
    const x = restX(bone.id)
    return { ...bone, x: x + (Math.sign(x) * (value - restWidth)) / 2 }
  })
}

/**
 * Returns the pose after the user has moved a slider of a bone. With `isSymmetric`, the bone on the other side of the
 * body changes, too.
 */
export function applySlider(
  { bones, params }: Pose,
  id: string,
  sliderKey: string,
  value: number,
  isSymmetric = false,
): Pose {
  if (sliderKey === 'angle') return { bones: rotateBone(bones, id, value, isSymmetric), params }
  const mirrorId = isSymmetric ? MIRROR_BONES.get(id) : undefined
  const changedIds = [id, mirrorId].filter((id) => id !== undefined)
  return {
    bones: spreadJoints(bones, id, sliderKey, value),
    params: {
      ...params,
      ...Object.fromEntries(changedIds.map((id) => [id, { ...params[id], [sliderKey]: value }])),
    },
  }
}

const numericFields = ['x', 'y', 'width', 'height', 'angle'] as const
const unknownBone = { name: '', parent: '', x: 0, y: 0, width: 10, height: 10, angle: 0 }

/**
 * Reads the bones of a stored pose. Missing values are taken from the initial figure, and if a bone is stored twice,
 * the first one counts. Returns undefined if there are no bones.
 */
export function readBones(stored: unknown): Bones | undefined {
  const bonesById = new Map<string, Bone>()
  for (const entry of Array.isArray(stored) ? stored : []) {
    const id = typeof entry?.id === 'string' ? entry.id : ''
    if (!id || bonesById.has(id)) continue
    const defaultBone = MANNEQUIN_BONES.find((bone) => bone.id === id) ?? { ...unknownBone, id, name: id }
    const bone = {
      ...defaultBone,
      name: String(entry.name ?? defaultBone.name),
      parent: String(entry.parent ?? defaultBone.parent),
    }
    for (const key of numericFields) {
      const value = parseFloat(entry[key])
      if (Number.isFinite(value)) bone[key] = value
    }
    bonesById.set(id, bone)
  }
  return bonesById.size ? [...bonesById.values()] : undefined
}
