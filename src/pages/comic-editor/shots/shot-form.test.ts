import { expect, test } from 'vitest'
import { faultIn, formOf, hasNewTexts, type CharacterAction } from './shot-form'

const characters = [{ id: 3, default_portrait_id: '31' }, { id: 5 }]
const role = (character_id: number, action = '撑船'): CharacterAction => ({
  character_id,
  portrait_id: 0,
  action,
  targets: [],
})
const formWith = (...action_roles_json: CharacterAction[]) =>
  formOf({ id: 1, shot_no: 1, scene_weather: '雨', action_roles_json }, characters)

test('if an older comic shot does not say which portraits to use for the characters that an action is aimed at, their default portraits are used', () => {
  const older = { character_id: '5', portrait_id: 0, action: '递灯', target_character_ids: [3, '5'] }
  const { action_roles_json } = formOf({ id: 1, shot_no: 1, action_roles_json: [older] }, characters)
  expect(action_roles_json).toEqual([
    {
      character_id: 5,
      portrait_id: 0,
      action: '递灯',
      targets: [
        { character_id: 3, portrait_id: 31 },
        { character_id: 5, portrait_id: 0 },
      ],
    },
  ])
})

test.each([
  [
    'with an action that belongs to no character cannot be saved',
    '请选择动作对应的角色',
    [role(0), role(3, '')],
  ],
  [
    'with two actions of the same character cannot be saved',
    '每个角色在一个镜头中只能有一个动作',
    [role(3), role(3, '')],
  ],
  ['with a character whose action is blank cannot be saved', '请填写角色动作', [role(3, '  ')]],
  ['with an action whose text is too long cannot be saved', '角色动作最多50字', [role(3, '船'.repeat(51))]],
  ['with one action for each of two characters can be saved', '', [role(3), role(5)]],
])('a comic shot %s', (_, fault, roles) => {
  expect(faultIn(formWith(...roles))).toBe(fault)
})

test('a changed shot is only checked for forbidden content if it has new texts', () => {
  const saved = formWith(role(3))
  expect(
    hasNewTexts({ ...saved, shot_type: '特写', selected_scene_id: 9, action_roles_json: [] }, saved),
  ).toBe(false)
  expect(hasNewTexts({ ...saved, scene_weather: '雪' }, saved)).toBe(true)
  expect(hasNewTexts(formWith(role(3), role(5)), saved)).toBe(true)
})
