import { expect, it } from 'vitest'
import type { CastMember, CharacterMemory } from '@/api/records/world-story'
import { fillIntelPortraits } from './fill-portraits'

const cast: CastMember[] = [
  { character_id: 13, name: '苏锦', portrait_url: 'su.png', portrait_thumb_url: 'su-small.png' },
  { character_id: 15, name: '陈泊', portrait_thumb_url: 'chen-small.png' },
]

it.each<[string, CharacterMemory, string | undefined]>([
  [
    'a character who has been renamed still has the right portrait',
    { character_id: '13', name: '改过名' },
    'su.png',
  ],
  [
    'a character with an unknown id is recognised by name, and has the right portrait',
    { character_id: 99, name: '陈泊' },
    'chen-small.png',
  ],
  [
    'a character who does not appear in the chapter has no portrait',
    { character_id: 99, name: '船家' },
    undefined,
  ],
  ['an entry that does not say which character it is about has no portrait', {}, undefined],
  [
    'a portrait that the service has sent is not replaced by another one',
    { character_id: 13, portrait_thumb_url: 'own.png' },
    undefined,
  ],
])('in the list of what the characters remember from a chapter, %s', (_, memory, portrait) => {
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
