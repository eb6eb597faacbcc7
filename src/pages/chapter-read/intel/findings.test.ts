import { expect, it } from 'vitest'
import type { NovelChapter } from '@/api/records/novel'
import { pickIntel, storedFindings } from './findings'

const none = { characters: {}, foreshadows: {}, plotLines: {} }
const clue = { new: [{ name: '铜钱', content: '缺口' }] }

it.each<[string, Partial<NovelChapter>, object | null]>([
  [
    'a chapter without stored findings has none',
    { final_characters_data: '[]', foreshadow_result: '{}', plot_line_result: '' },
    null,
  ],
  [
    'findings stored as JSON text are read',
    { final_characters_data: '{}', foreshadow_result: JSON.stringify(clue) },
    { ...none, foreshadows: clue },
  ],
  [
    'findings stored as an object are read',
    { foreshadow_result: clue } as never,
    { ...none, foreshadows: clue },
  ],
  [
    'findings that cannot be parsed do not hide the others',
    { final_characters_data: '{"added', foreshadow_result: JSON.stringify(clue) },
    { ...none, foreshadows: clue },
  ],
])('%s', (_, chapter, findings) => expect(storedFindings({ id: 1, ...chapter })).toEqual(findings))

it('a save sends back only the findings that exist', () =>
  expect(
    pickIntel({
      done: true,
      character_result: {},
      timeline_result: [],
      plot_line_result: '无',
      content: '文',
    }),
  ).toEqual({
    character_result: {},
    timeline_result: [],
  }))
