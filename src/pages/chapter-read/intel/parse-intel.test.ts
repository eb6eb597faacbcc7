import { expect, it } from 'vitest'
import type { NovelChapter } from '@/api/records/novel'
import { pickIntel, parseStoredIntel } from './parse-intel'

const none = { characters: {}, foreshadows: {}, plotLines: {} }
const clue = { new: [{ name: '铜钱', content: '缺口' }] }

it.each<[string, Partial<NovelChapter>, object | null]>([
  [
    'it finds none if all of them are empty',
    { final_characters_data: '[]', foreshadow_result: '{}', plot_line_result: '' },
    null,
  ],
  [
    'details that are stored as JSON text are understood',
    { final_characters_data: '{}', foreshadow_result: JSON.stringify(clue) },
    { ...none, foreshadows: clue },
  ],
  [
    'details that are stored as an object are understood',
    { foreshadow_result: clue } as never,
    { ...none, foreshadows: clue },
  ],
  [
    'damaged details about the characters do not hide the others',
    { final_characters_data: '{"added', foreshadow_result: JSON.stringify(clue) },
    { ...none, foreshadows: clue },
  ],
])('when the app reads the stored story details that AI has found in a chapter, %s', (_, chapter, findings) =>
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
