import { expect, it } from 'vitest'
import type { NovelChapter } from '@/api/records/novel'
import { pickIntel, storedFindings } from './findings'

const none = { characters: {}, foreshadows: {}, plotLines: {} }
const clue = { new: [{ name: '铜钱', content: '缺口' }] }

it.each<[string, Partial<NovelChapter>, object | null]>([
  ['nothing stored', { final_characters_data: '[]', foreshadow_result: '{}', plot_line_result: '' }, null],
  [
    'one part as text',
    { final_characters_data: '{}', foreshadow_result: JSON.stringify(clue) },
    { ...none, foreshadows: clue },
  ],
  ['one part as a record', { foreshadow_result: clue } as never, { ...none, foreshadows: clue }],
  [
    'a part that cannot be read',
    { final_characters_data: '{"added', foreshadow_result: JSON.stringify(clue) },
    { ...none, foreshadows: clue },
  ],
])('%s', (_, chapter, findings) => expect(storedFindings({ id: 1, ...chapter })).toEqual(findings))

it('sends back only the parts that are there', () =>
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
