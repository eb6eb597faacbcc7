import { expect, test } from 'vitest'
import { characterMetaLine, obstacleTo } from './candidate-texts'

const unfinished = '该角色资料尚未完善，无法添加为主角色。请先完成角色生成或确认。'
const ofOtherEra = (own: string, world: string) =>
  `该角色为${own}，不符合当前世界时代（${world}），不能作为原住民。`

test.each([
  [
    'a finished character of the same era can be added',
    { status: 'completed', era: 'ancient' },
    { era_type: 'ancient' },
    '',
  ],
  [
    'an unfinished character cannot be added',
    { status: 'generating', era: 'modern' },
    { era_type: 'ancient' },
    unfinished,
  ],
  [
    'a character can be added if the service does not say whether it is finished, as for characters created long ago',
    { era: 'ancient' },
    { era_type: 'ancient' },
    '',
  ],
  ['a character without an era can be added', { status: 'completed' }, { era_type: 'ancient' }, ''],
  [
    'a character of any era can be added to a world without an era',
    { status: 'completed', era: 'modern' },
    {},
    '',
  ],
  [
    'if the world has its own name for its era, the message that refuses a character of another era uses this name',
    { era: 'modern' },
    { era_type: 'ancient', era_text: '王朝鼎盛' },
    ofOtherEra('现代角色', '王朝鼎盛'),
  ],
  [
    'if a modern world has no name of its own for its era, the message that refuses an ancient character calls it 现代角色',
    { era: 'ancient' },
    { era_type: 'modern' },
    ofOtherEra('古代角色', '现代角色'),
  ],
  [
    'a character of another era cannot be added, even if the app does not know either era',
    { era: 'future' },
    { era_type: 'myth' },
    ofOtherEra('future', 'myth'),
  ],
])('adding a character to a world: %s', (_name, candidate, world, obstacle) => {
  expect(obstacleTo({ id: 1, ...candidate }, { id: 1, ...world })).toBe(obstacle)
})

test.each([
  [
    'a character is described by gender, age, occupation and era',
    { gender: 'female', age: 24, occupation: 'healer', era: 'ancient' },
    '女 · 24岁 · 医者/药师 · 古代角色',
  ],
  [
    'if the app does not know the gender or occupation of a character, these are shown as the service sends them',
    { gender: '鲛人', age: 0, occupation: 'constructor' },
    '鲛人 · constructor',
  ],
  ['if nothing is known about a character, its description is 暂无信息', {}, '暂无信息'],
])('%s', (_, known, line) => {
  expect(characterMetaLine({ id: 1, ...known })).toBe(line)
})
