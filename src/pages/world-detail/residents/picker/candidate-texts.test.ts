import { expect, test } from 'vitest'
import { profileLine, obstacleTo } from './candidate-texts'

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
    'a character of another era cannot be added, and the message calls the era of the world by its special name if the world has one for it',
    { era: 'modern' },
    { era_type: 'ancient', era_text: '王朝鼎盛' },
    ofOtherEra('现代角色', '王朝鼎盛'),
  ],
  [
    'a character of another era cannot be added, and the message calls the era of the world by its usual name if the world has no special one',
    { era: 'ancient' },
    { era_type: 'modern' },
    ofOtherEra('古代角色', '现代角色'),
  ],
  [
    'a character of another era cannot be added, even if the app has no names for the eras',
    { era: 'future' },
    { era_type: 'myth' },
    ofOtherEra('future', 'myth'),
  ],
])('adding a character to a world: %s', (_name, candidate, world, obstacle) => {
  expect(obstacleTo({ id: 1, ...candidate }, { id: 1, ...world })).toBe(obstacle)
})

test.each([
  [{ gender: 'female', age: 24, occupation: 'healer', era: 'ancient' }, '女 · 24岁 · 医者/药师 · 古代角色'],
  [{ gender: '鲛人', age: 0, occupation: 'constructor' }, '鲛人 · constructor'],
  [{}, '暂无信息'],
])(
  'a character is described by what is known about it, and values without a Chinese name stay as they are: %o becomes "%s"',
  (known, line) => {
    expect(profileLine({ id: 1, ...known })).toBe(line)
  },
)
