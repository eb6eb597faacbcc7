import { expect, test } from 'vitest'
import { portraitDataOf, readFace } from './portrait-data'
import { WARDROBE_SLOTS } from './model/wardrobe'
import { restPose, applySlider } from './pose/pose'
import { wear, wearPortraitItems, wornParams, type Equipped } from './wardrobe/equipment'
import { withParams } from './wardrobe/style-config'

const style = { id: 7, name: '长衫', style_config: '{"base_color": "#aabbcc"}' }
const dress = (...slots: string[]) =>
  slots.reduce<Equipped>(
    (worn, id) =>
      wear(
        worn,
        WARDROBE_SLOTS.find((slot) => slot.id === id)!,
        style,
      ),
    {},
  )

test.each([
  [
    ['clothing_top', 'clothing_bottom', 'clothing_shoe', 'clothing_set'],
    ['clothing_shoe', 'clothing_set'],
  ],
  [
    ['clothing_set', 'clothing_top', 'clothing_bottom'],
    ['clothing_top', 'clothing_bottom'],
  ],
  [['lip_makeup', 'eye_makeup', 'full_face_makeup'], ['full_face_makeup']],
  [
    ['full_face_makeup', 'eye_makeup', 'cheek_makeup'],
    ['eye_makeup', 'cheek_makeup'],
  ],
])('after putting on %s in this order, the character wears %s', (put, worn) => {
  expect(Object.keys(dress(...put))).toEqual(worn)
})

test('the export of an unchanged character contains all bones and face values, but no clothes', () => {
  const { bones, styles, face_params, parts } = portraitDataOf(restPose, {})
  expect(bones).toHaveLength(28)
  expect(bones[0]).toEqual({
    id: 'head',
    name: '头部',
    parent: 'neck',
    x: 0,
    y: -155,
    angle: 0,
    width: 60,
    height: 72,
    size: 1,
  })
  expect([styles, parts]).toEqual([[], {}])
  expect(Object.keys(face_params)).toHaveLength(17)
  expect(portraitDataOf({ bones: [], params: {} }, {}).face_params).toMatchObject({
    eye_distance: 0,
    pupil: 12,
  })
})

test('clothes that were exported with a character can be loaded again', () => {
  const worn = dress('hand_accessory_2', 'clothing_top')
  const { styles } = portraitDataOf(restPose, worn)
  expect(styles).toEqual([
    expect.objectContaining({ id: 7, part_code: 'clothing_top', slot_index: 0, style_type: 'free' }),
    expect.objectContaining({
      part_code: 'hand_accessory',
      slot_index: 1,
      params: { base_color: '#aabbcc' },
    }),
  ])
  expect(portraitDataOf(restPose, wearPortraitItems({}, styles)).styles).toEqual(styles)
})

test('after the user has turned down a setting of a garment, such as the width of its belt, it can be turned up again', () => {
  const slot = WARDROBE_SLOTS[0]!
  const belt = { style_config: { belt: { applied: true, width: 120 } } }
  const entry = wear({}, slot, belt)[slot.id]!
  const changes = wornParams(entry, slot).map((param) => ({
    ...param,
    value: param.type === 'bool' ? false : 30,
  }))
  const worn = { ...entry, params: withParams(entry.params, changes) }
  expect(wornParams(worn, slot)).toMatchObject([{ value: false }, { value: 30, max: 255 }])
})

test.each([
  [
    'returns to the slot in which it was worn',
    { part_code: 'clothing_accessory', slot_index: 2 },
    'clothing_accessory_3',
  ],
  [
    'goes to the first slot of its kind if its own slot does not exist',
    { part_code: 'clothing_accessory', slot_index: 5 },
    'clothing_accessory_1',
  ],
  [
    'returns to its slot even if its fields are named partCode and slotIndex',
    { partCode: 'hand_accessory', slotIndex: '1' },
    'hand_accessory_2',
  ],
  [
    'returns to its slot even if the slot is given by its full name instead of a number',
    { part_code: 'hand_accessory_2' },
    'hand_accessory_2',
  ],
])('when an exported character is loaded again, an accessory %s', (_, exported, slot) => {
  expect(Object.keys(wearPortraitItems({}, [null, { part_code: 'tail' }, exported]))).toEqual([slot])
})

test('a stored face is read with the field names of the service (eye_distance) and with those of the sliders (eyeDistance)', () => {
  expect(readFace({ eye_distance: 40, hairLength: '12', pupil: null })).toEqual({
    eyeDistance: 40,
    hairLength: 12,
  })
  for (const nothing of ['{"pupil": 3}', [], null, 5, {}]) expect(readFace(nothing)).toBeUndefined()
  const { params } = applySlider(restPose, 'head', 'eyeDistance', 33)
  expect(portraitDataOf({ ...restPose, params }, {}).face_params.eye_distance).toBe(33)
})
