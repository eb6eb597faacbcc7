import { expect, test } from 'vitest'
import { parseOutlineCharacters, addMissingCharacters } from './outline-characters'

const names = (outline: string) => {
  const { protagonists, supporting } = parseOutlineCharacters(outline)
  return [protagonists.map(({ name }) => name), supporting.map(({ name }) => name)]
}

test.each([
  ['主角:\n林远，少年剑客\n苏晴，医女', [['林远', '苏晴'], []]],
  ['主角：林远，少年剑客\n配角：老魏：船工\n核心冲突：夺剑', [['林远'], ['老魏']]],
  ['主角：\n林远，配角的师兄\n配角：\n老魏：船工', [['林远'], ['老魏']]],
  [
    '主角：\n- 姓名：林远\n- 性别：男\n2. **姓名**: 苏晴，医女\n配角：\n• 老魏：船工',
    [['林远', '苏晴'], ['老魏']],
  ],
  ['故事背景设定：\n雨夜。', [[], []]],
  ['', [[], []]],
])('the outline %j contains these main and supporting characters: %j', (outline, expected) => {
  expect(names(outline)).toEqual(expected)
})

test('in an outline, a line that begins with a label such as 性别 describes the character above it', () => {
  const outline =
    '主角：\n性别：女\n林远：剑客\n性别：男\n年龄: 十八岁\n身份，弟子\n人物小传：孤儿，爱酒\n性格：冷\n性格：热'
  expect(parseOutlineCharacters(outline).protagonists).toEqual([
    {
      id: null,
      name: '林远',
      type: 'protagonist',
      exit_chapter: null,
      gender: '男',
      age: '十八岁',
      identity: '弟子',
      biography: '孤儿，爱酒',
      personality: '热',
    },
  ])
})

test('a character that the service has stored is not added again from the outline', () => {
  const found = [
    { id: null, name: '林远' },
    { id: null, name: '苏晴' },
    { id: null, name: '苏晴' },
  ]
  const merged = addMissingCharacters([{ id: 4, name: '林远' }], found)
  expect(merged.map(({ id, name }) => [id, name])).toEqual([
    [4, '林远'],
    [null, '苏晴'],
  ])
})
