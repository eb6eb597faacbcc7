import { isJoint, angleLimitsOf, MANNEQUIN_BONES } from './bones'

export interface SliderItem {
  key: string
  label: string
  min: number
  max: number
  /**
   * The value before the user moves the slider; null stands for `min`. Sliders for lengths and widths begin with the
   * size of the bone, and not with `initial`: see `defaultSliderValues`.
   */
  initial: number | null
}
export interface SliderGroup {
  title: string
  items: readonly SliderItem[]
}

export const FACE_SLIDERS: readonly SliderItem[] = [
  { key: 'faceWidth', label: '脸宽', min: 30, max: 90, initial: 50 },
  { key: 'faceHeight', label: '脸高', min: 40, max: 110, initial: 60 },
  { key: 'forehead', label: '额头', min: 20, max: 70, initial: 40 },
  { key: 'cheekbone', label: '颧骨', min: 10, max: 60, initial: 30 },
  { key: 'jawWidth', label: '下颌', min: 20, max: 70, initial: 35 },
  { key: 'chinPoint', label: '下巴尖', min: 5, max: 45, initial: 20 },
  { key: 'chinHeight', label: '下巴长', min: 5, max: 35, initial: 15 },
  { key: 'faceRoundness', label: '圆润度', min: 0, max: 100, initial: 30 },
  { key: 'templeWidth', label: '太阳穴', min: 20, max: 80, initial: 40 },
  { key: 'cheekFullness', label: '苹果肌', min: 0, max: 100, initial: 25 },
  { key: 'eyeSize', label: '眼睛大小', min: 8, max: 35, initial: 18 },
  { key: 'eyeDistance', label: '眼距', min: 15, max: 50, initial: 28 },
  { key: 'eyeHeight', label: '眼睛高低', min: -25, max: 15, initial: -8 },
  { key: 'eyeSlant', label: '眼尾上扬', min: -20, max: 20, initial: 0 },
  { key: 'eyeShape', label: '眼型', min: 0, max: 100, initial: 30 },
  { key: 'pupilSize', label: '瞳孔', min: 5, max: 25, initial: 10 },
  { key: 'pupilShape', label: '瞳孔形状', min: 0, max: 100, initial: 0 },
  { key: 'eyeLidHeaviness', label: '眼皮厚重', min: 0, max: 100, initial: 20 },
  { key: 'doubleEyelid', label: '双眼皮', min: 0, max: 100, initial: 30 },
  { key: 'browThickness', label: '眉粗', min: 3, max: 18, initial: 8 },
  { key: 'browAngle', label: '眉角度', min: -30, max: 30, initial: 0 },
  { key: 'browDistance', label: '眉间距', min: 15, max: 50, initial: 28 },
  { key: 'browShape', label: '眉型', min: 0, max: 100, initial: 20 },
  { key: 'noseLength', label: '鼻长', min: 10, max: 45, initial: 22 },
  { key: 'noseWidth', label: '鼻宽', min: 5, max: 30, initial: 12 },
  { key: 'noseBridge', label: '鼻梁', min: 5, max: 40, initial: 15 },
  { key: 'nostrilSize', label: '鼻翼', min: 5, max: 25, initial: 12 },
  { key: 'noseHeight', label: '鼻尖', min: 10, max: 35, initial: 20 },
  { key: 'noseTipWidth', label: '鼻头宽', min: 5, max: 40, initial: 15 },
  { key: 'noseNostrilAngle', label: '鼻孔朝向', min: -30, max: 30, initial: 0 },
  { key: 'mouthWidth', label: '嘴宽', min: 10, max: 45, initial: 20 },
  { key: 'upperLipThickness', label: '上唇厚', min: 0, max: 100, initial: 40 },
  { key: 'lowerLipThickness', label: '下唇厚', min: 0, max: 100, initial: 50 },
  { key: 'mouthShape', label: '嘴型', min: 0, max: 100, initial: 30 },
  { key: 'smileFrown', label: '嘴角弧度', min: -30, max: 30, initial: 0 },
  { key: 'hairLength', label: '发长', min: 5, max: 80, initial: 35 },
  { key: 'hairVolume', label: '发量', min: 10, max: 80, initial: 40 },
  { key: 'earSize', label: '耳朵大小', min: 6, max: 30, initial: 14 },
  { key: 'earAttachment', label: '耳贴度', min: 0, max: 100, initial: 50 },
]

export const BODY_SLIDERS: Readonly<Record<string, SliderGroup>> = {
  neck: {
    title: '颈部',
    items: [
      { key: 'height', label: '颈长', min: 8, max: 50, initial: 24 },
      { key: 'width', label: '颈粗', min: 8, max: 30, initial: 16 },
      { key: 'adamApple', label: '喉结', min: 0, max: 100, initial: 50 },
      { key: 'angle', label: '倾斜', min: -25, max: 25, initial: 0 },
    ],
  },
  upper_body: {
    title: '上躯干',
    items: [
      { key: 'height', label: '长度', min: 30, max: 90, initial: 64 },
      { key: 'shoulderWidth', label: '肩宽', min: 30, max: 100, initial: 55 },
      { key: 'chestDepth', label: '胸围', min: 30, max: 100, initial: 60 },
      { key: 'waistWidth', label: '腰宽', min: 20, max: 70, initial: 42 },
      { key: 'abDefinition', label: '腹肌', min: 0, max: 100, initial: 30 },
      { key: 'angle', label: '倾斜', min: -15, max: 15, initial: 0 },
    ],
  },
  lower_body: {
    title: '下躯干',
    items: [
      { key: 'height', label: '长度', min: 12, max: 40, initial: 24 },
      { key: 'hipWidth', label: '臀宽', min: 28, max: 90, initial: 48 },
      { key: 'angle', label: '倾斜', min: -10, max: 10, initial: 0 },
    ],
  },
  arm: {
    title: '手臂',
    items: [
      { key: 'height', label: '长度', min: 20, max: 80, initial: 60 },
      { key: 'width', label: '粗细', min: 6, max: 30, initial: 14 },
      { key: 'muscleTone', label: '肌肉', min: 0, max: 100, initial: 20 },
    ],
  },
  leg: {
    title: '腿部',
    items: [
      { key: 'height', label: '长度', min: 25, max: 90, initial: null },
      { key: 'width', label: '粗细', min: 8, max: 40, initial: null },
      { key: 'muscleTone', label: '肌肉', min: 0, max: 100, initial: null },
    ],
  },
  hand: {
    title: '手部',
    items: [
      { key: 'height', label: '长度', min: 10, max: 35, initial: 18 },
      { key: 'width', label: '粗细', min: 8, max: 28, initial: 16 },
      { key: 'fingerLength', label: '手指', min: 6, max: 28, initial: 14 },
    ],
  },
  foot: {
    title: '脚部',
    items: [
      { key: 'height', label: '长度', min: 12, max: 40, initial: 24 },
      { key: 'width', label: '粗细', min: 8, max: 28, initial: 14 },
      { key: 'archHeight', label: '足弓', min: 0, max: 80, initial: 30 },
    ],
  },
}

export const JOINT_BONES: readonly string[] = MANNEQUIN_BONES.filter(isJoint).map(({ id }) => id)

function jointSliders(id: string): SliderGroup {
  const [min, max] = angleLimitsOf(id)
  const label = /^(shoulder|hip)/.test(id) ? '外展角度' : '弯曲角度'
  return { title: '关节角度', items: [{ key: 'angle', label, min, max, initial: 0 }] }
}

const limbs: [start: string, group: string][] = [
  ['upper_arm_', 'arm'],
  ['forearm_', 'arm'],
  ['thigh_', 'leg'],
  ['calf_', 'leg'],
  ['hand_', 'hand'],
  ['foot_', 'foot'],
]

/** Returns the sliders with which the user changes a bone; undefined if the figure has no such bone. */
export function boneParamSchema(id: string | undefined): SliderGroup | undefined {
  if (!id) return undefined
  if (id === 'head') return { title: '脸型', items: FACE_SLIDERS }
  if (Object.hasOwn(BODY_SLIDERS, id)) return BODY_SLIDERS[id]
  if (JOINT_BONES.includes(id)) return jointSliders(id)
  const limb = limbs.find(([start]) => id.startsWith(start))
  return limb && BODY_SLIDERS[limb[1]]
}

export const initialValueOf = ({ initial, min }: SliderItem) => initial ?? min

/**
 * The values of the sliders, by the id of the bone and the key of the slider. Angles are not included, because they
 * are stored in `Bone.angle`.
 */
export type SliderValues = Readonly<Record<string, Readonly<Record<string, number>>>>

/** The size of a bone together with the values of its sliders. */
export type BoneShape = Readonly<Record<string, number>> & { width: number; height: number }

/**
 * The values of all sliders before the user moves them. Lengths and widths are taken from `MANNEQUIN_BONES`, because
 * they fit the positions of the bones. With the lengths from `initialValueOf`, the parts of the legs would not meet.
 */
export const defaultSliderValues = (): SliderValues =>
  Object.fromEntries(
    MANNEQUIN_BONES.map(({ id, width, height }) => {
      const size: Record<string, number> = { width, height }
      const sliders = boneParamSchema(id)!.items.filter(({ key }) => key !== 'angle')
      return [
        id,
        Object.fromEntries(sliders.map((slider) => [slider.key, size[slider.key] ?? initialValueOf(slider)])),
      ]
    }),
  )
