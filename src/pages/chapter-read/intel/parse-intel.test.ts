import { expect, it } from 'vitest'
import type { NovelChapter } from '@/api/records/novel'
import { pickIntel, parseStoredIntel } from './parse-intel'

const none = { characters: {}, foreshadows: {}, plotLines: {} }
const clue = { new: [{ name: '铜钱', content: '缺口' }] }

it.each<[string, Partial<NovelChapter>, object | null]>([
  [
    'a chapter without stored findings has none',
    { final_characters_data: '[]', foreshadow_result: '{}', plot_line_result: '' },
    null,
  ],
  [
    'findings that are stored as JSON text are read',
    { final_characters_data: '{}', foreshadow_result: JSON.stringify(clue) },
    { ...none, foreshadows: clue },
  ],
  [
    'findings that are stored as an object are read',
    { foreshadow_result: clue } as never,
    { ...none, foreshadows: clue },
  ],
  [
    'findings that cannot be parsed do not hide the others',
    { final_characters_data: '{"added', foreshadow_result: JSON.stringify(clue) },
    { ...none, foreshadows: clue },
  ],
])('what AI has found about the characters and plot of a chapter: %s', (_, chapter, findings) =>
  expect(parseStoredIntel({ id: 1, ...chapter })).toEqual(findings),
)

it('when the story details that AI has found in a chapter are saved, a kind of detail for which AI has only replied 无 (none) is left out', () =>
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
