import { expect, it } from 'vitest'
import type { ChapterCharacter, CharacterMemory } from '@/api/records/world-story'
import { fillIntelPortraits } from './fill-portraits'

const cast: ChapterCharacter[] = [
  { character_id: 13, name: '苏锦', portrait_url: 'su.png', portrait_thumb_url: 'su-small.png' },
  { character_id: 15, name: '陈泊', portrait_thumb_url: 'chen-small.png' },
]

it.each<[string, CharacterMemory, string | undefined]>([
  ['an id that comes as text', { character_id: '13', name: '改过名' }, 'su.png'],
  ['a name whose id nobody has', { character_id: 99, name: '陈泊' }, 'chen-small.png'],
  ['nobody known', { character_id: 99, name: '船家' }, undefined],
  ['no name at all', {}, undefined],
  ['whoever has a small one already', { character_id: 13, portrait_thumb_url: 'own.png' }, undefined],
])('%s', (_, memory, portrait) => {
  const record = fillIntelPortraits({ character_new_memories: [{ ...memory }] }, cast)
  expect(record.character_new_memories![0]).toEqual({ ...memory, portrait_url: portrait })
})

it('both sides of a relation have their own, and lists that are none stay', () => {
  const change = { from_character_id: 99, from_name: '苏锦', to_character_id: 15 }
  const record = { relationship_changes: [change], character_new_memories: '无' as never }
  expect(fillIntelPortraits(record, cast)).toEqual({
    relationship_changes: [{ ...change, from_portrait_url: 'su.png', to_portrait_url: 'chen-small.png' }],
    character_new_memories: '无',
  })
})
