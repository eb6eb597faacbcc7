import { expect, test } from 'vitest'
import { readCast, withRelations, replaceCharacter, withoutRelations } from './cast'

const cast = { protagonists: [{ name: '沈渡' }, { name: '苏晴' }], supportings: [{ name: '船工' }] }
const to = (character_name: string, relationship: string) => ({
  character_name,
  relationship,
  description: '',
  directional: false,
})
const relationsOf = (relationships: unknown, of = cast) => {
  const { protagonists, supportings } = withRelations(of, relationships)
  return [...protagonists, ...supportings].map(({ relationships }: any) =>
    relationships?.map(({ character_name, relationship }: any) => `${relationship}${character_name}`).join(),
  )
}

test.each([
  [
    'are added to the character whose name they are listed under',
    { 苏晴: [to('沈渡', '师')], 船工: [to('苏晴', '友')] },
    [undefined, '师沈渡', '友苏晴'],
  ],
  [
    'are dropped if the other character does not exist',
    { 苏晴: [to('路人', '友'), to('船工', '友')] },
    [undefined, '友船工', undefined],
  ],
  [
    'go to the first protagonist if they are listed under an unknown name',
    { 路人: [to('苏晴', '友')], 过客: [to('船工', '敌')] },
    ['友苏晴,敌船工', undefined, undefined],
  ],
  [
    'are dropped if they are listed under an unknown name and the first protagonist has others',
    { 沈渡: [to('船工', '徒')], 路人: [to('苏晴', '友')] },
    ['徒船工', undefined, undefined],
  ],
  [
    'go to the first protagonist if they are listed under an unknown name and the list of the protagonist is empty',
    { 沈渡: [], 路人: [to('苏晴', '友')] },
    ['友苏晴', undefined, undefined],
  ],
  [
    'can also be read if their list was sent as a record with numbers as keys',
    { 苏晴: { 0: to('沈渡', '师'), 2: to('船工', '友') } },
    [undefined, '师沈渡,友船工', undefined],
  ],
  ['may be an empty list', [], [undefined, undefined, undefined]],
  ['may be missing', null, [undefined, undefined, undefined]],
])('relations between characters that were written by AI %s', (_, relationships, expected) => {
  expect(relationsOf(relationships)).toEqual(expected)
})

test('if two characters have the same name, the later one gets the relations written by AI', () => {
  const twins = { protagonists: [{ name: '沈渡' }, { name: '苏晴' }], supportings: [{ name: '沈渡' }] }
  expect(relationsOf({ 沈渡: [to('苏晴', '友')] }, twins)).toEqual([undefined, undefined, '友苏晴'])
})

test('fields that the app does not know stay part of a character, even when the relations of the character are removed', () => {
  const told = { name: '沈渡', current_status: '守灯', relationships: [to('苏晴', '友')] }
  const read = readCast({ protagonists: { 0: told }, supportings: null })
  expect(read).toEqual({ protagonists: [told], supportings: [] })
  expect(withoutRelations(read).protagonists).toEqual([{ name: '沈渡', current_status: '守灯' }])
})

test('renaming or deleting a character also changes the relations that other characters have with it', () => {
  const related = withRelations(cast, { 苏晴: [to('沈渡', '师'), to('船工', '友')] })
  const relations = (changed: typeof related) => changed.protagonists.at(-1)?.relationships
  const [first] = related.protagonists
  expect(relations(replaceCharacter(related, first!, { name: '沈舟' }))).toEqual([
    to('沈舟', '师'),
    to('船工', '友'),
  ])
  expect(relations(replaceCharacter(related, first!))).toEqual([to('船工', '友')])
})
