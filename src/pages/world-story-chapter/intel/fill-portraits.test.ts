import { expect, it } from 'vitest'
import type { ChapterCharacter, CharacterMemory } from '@/api/records/world-story'
import { fillIntelPortraits } from './fill-portraits'

const cast: ChapterCharacter[] = [
  { character_id: 13, name: '苏锦', portrait_url: 'su.png', portrait_thumb_url: 'su-small.png' },
  { character_id: 15, name: '陈泊', portrait_thumb_url: 'chen-small.png' },
]

it.each<[string, CharacterMemory, string | undefined]>([
  [
    'the portrait of that character is shown, even if the service sends its id as text',
    { character_id: '13', name: '改过名' },
    'su.png',
  ],
  [
    'the portrait of the character with the same name is shown if the id is unknown',
    { character_id: 99, name: '陈泊' },
    'chen-small.png',
  ],
  [
    'no portrait is shown if the character is not in the cast of the chapter',
    { character_id: 99, name: '船家' },
    undefined,
  ],
  ['no portrait is shown if the service does not say which character it is', {}, undefined],
  [
    'the small portrait that the service has sent is kept, and no other one is added',
    { character_id: 13, portrait_thumb_url: 'own.png' },
    undefined,
  ],
])('next to what a character remembers from a chapter, %s', (_, memory, portrait) => {
  const record = fillIntelPortraits({ character_new_memories: [{ ...memory }] }, cast)
  expect(record.character_new_memories![0]).toEqual({ ...memory, portrait_url: portrait })
})

it('if a chapter changes the relationship between two characters, the portraits of both are shown next to the change', () => {
  const change = { from_character_id: 99, from_name: '苏锦', to_character_id: 15 }
  const record = { relationship_changes: [change], character_new_memories: '无' as never }
  expect(fillIntelPortraits(record, cast)).toEqual({
    relationship_changes: [{ ...change, from_portrait_url: 'su.png', to_portrait_url: 'chen-small.png' }],
    character_new_memories: '无',
  })
})
