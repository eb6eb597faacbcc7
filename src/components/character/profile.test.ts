import { expect, it } from 'vitest'
import { buildProfileFields, PROFILE_ALL_KEYS, PROFILE_BASIC_KEYS } from './profile'

it('the profile of a character lists the fields that are filled in, in the requested order', () => {
  const character = {
    biography: '',
    wealth: 'moderate',
    occupation: '摆渡人',
    age: 0,
    gender: 'female',
    name: '顾临舟',
    belief: undefined,
  }
  expect(
    buildProfileFields(character, PROFILE_ALL_KEYS).map(({ label, value }) => `${label} ${value}`),
  ).toEqual(['姓名 顾临舟', '性别 女', '年龄 0岁', '职业·身份 摆渡人', '财富等级 普通'])
  expect(buildProfileFields(character, ['wealth', 'heat', 'age']).map(({ key }) => key)).toEqual([
    'wealth',
    'age',
  ])
  expect(PROFILE_BASIC_KEYS.at(-1)).toBe('family_bg')
  expect(buildProfileFields(null, PROFILE_ALL_KEYS)).toEqual([])
})
