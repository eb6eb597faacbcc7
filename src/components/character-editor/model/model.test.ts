import { expect, test } from 'vitest'
import { MANNEQUIN_BONES, MIRROR_BONES } from './bones'
import { boneParamSchema, defaultSliderValues } from './sliders'
import { attributeLabel, attributeTip, sectionLabel } from './style-labels'

test.each([
  ['shoulder_L', '关节角度', [{ key: 'angle', label: '外展角度', min: 0, max: 360, initial: 0 }]],
  ['knee_R', '关节角度', [{ key: 'angle', label: '弯曲角度', min: 0, max: 360, initial: 0 }]],
  [
    'forearm_L',
    '手臂',
    expect.arrayContaining([{ key: 'height', label: '长度', min: 20, max: 80, initial: 60 }]),
  ],
  ['neck', '颈部', expect.arrayContaining([{ key: 'angle', label: '倾斜', min: -25, max: 25, initial: 0 }])],
])('selecting the bone %s shows the sliders of the group %s', (id, title, items) => {
  expect(boneParamSchema(id)).toEqual({ title, items })
})

test('every bone of the figure has sliders, and an unknown bone has none', () => {
  for (const id of ['root', '', 'constructor', undefined]) expect(boneParamSchema(id)).toBeUndefined()
  for (const { id } of MANNEQUIN_BONES) expect(boneParamSchema(id)).toBeDefined()
})

test('the sliders for the length and width of a body part start at the size that it has in the initial figure', () => {
  const { thigh_L, neck, elbow_R } = defaultSliderValues()
  expect(thigh_L).toEqual({ height: 63, width: 20, muscleTone: 0 })
  expect(neck).toEqual({ height: 24, width: 16, adamApple: 50 })
  expect(elbow_R).toEqual({})
})

test('each bone of an arm or a leg is paired with the same bone on the other side', () => {
  expect(MIRROR_BONES.size).toBe(24)
  expect(MIRROR_BONES.get('upper_arm_L')).toBe('upper_arm_R')
  expect(MIRROR_BONES.get('head')).toBeUndefined()
})

test('if the app has no Chinese label for a setting of a garment, it shows the English name from the data', () => {
  expect(attributeLabel('mouthHeight')).toBe('嘴高')
  expect(sectionLabel('sub_color')).toBe('辅色')
  expect(attributeLabel('toString')).toBe('toString')
  expect(attributeTip('辅色')).toBe('辅助搭配的颜色。')
  expect(attributeTip('光泽度')).toBe('')
})
