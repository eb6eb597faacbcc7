import { expect, test } from 'vitest'
import { metaLine, obstacleTo } from './candidate-texts'

const unfinished = '该角色资料尚未完善，无法添加为主角色。请先完成角色生成或确认。'
const ofOtherEra = (own: string, world: string) =>
  `该角色为${own}，不符合当前世界时代（${world}），不能作为原住民。`

test.each([
  [
    'a finished character of the same era',
    { status: 'completed', era: 'ancient' },
    { era_type: 'ancient' },
    '',
  ],
  ['an unfinished character', { status: 'generating', era: 'modern' }, { era_type: 'ancient' }, unfinished],
  ['an old character without a status', { era: 'ancient' }, { era_type: 'ancient' }, ''],
  ['a character without an era', { status: 'completed' }, { era_type: 'ancient' }, ''],
  ['a world without an era', { status: 'completed', era: 'modern' }, {}, ''],
  [
    'another era, which the world describes in its own words',
    { era: 'modern' },
    { era_type: 'ancient', era_text: '王朝鼎盛' },
    ofOtherEra('现代角色', '王朝鼎盛'),
  ],
  [
    'another era, which the world does not describe',
    { era: 'ancient' },
    { era_type: 'modern' },
    ofOtherEra('古代角色', '现代角色'),
  ],
  ['eras without a label', { era: 'future' }, { era_type: 'myth' }, ofOtherEra('future', 'myth')],
])('says whether a character can be added to a world: %s', (_name, candidate, world, obstacle) => {
  expect(obstacleTo({ id: 1, ...candidate }, { id: 1, ...world })).toBe(obstacle)
})

test.each([
  [{ gender: 'female', age: 24, occupation: 'healer', era: 'ancient' }, '女 · 24岁 · 医者/药师 · 古代角色'],
  [{ gender: '鲛人', age: 0, occupation: 'constructor' }, '鲛人 · constructor'],
  [{}, '暂无信息'],
])('lists the known facts about a character in one line: %o', (known, line) => {
  expect(metaLine({ id: 1, ...known })).toBe(line)
})
