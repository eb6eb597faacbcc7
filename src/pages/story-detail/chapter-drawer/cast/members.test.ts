import { expect, it } from 'vitest'
import type { StoryDetail } from '@/api/records/world'
import { membersOf } from './members'

it.each<[string, Partial<StoryDetail>, string[]]>([
  [
    'a character among both the main and the supporting characters counts as a main character',
    { main_characters: [{ id: 1 }], supporting_characters: [{ id: '1' }, { id: 2 }] },
    ['1 main', '2 supporting'],
  ],
  [
    'a character whom the story names twice without a role counts as a supporting character',
    { characters: [{ id: 1 }, { id: 1 }] },
    ['1 supporting'],
  ],
])('%s, and is listed once', (_, story, members) =>
  expect(membersOf(story as StoryDetail).map(({ id, role_type }) => `${id} ${role_type}`)).toEqual(members),
)
