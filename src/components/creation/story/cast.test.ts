import { expect, test } from 'vitest'
import { readCast, attachPlotRelationships, replaceOrRemove, withoutRelations } from './cast'

const cast = { protagonists: [{ name: '沈渡' }, { name: '苏晴' }], supportings: [{ name: '船工' }] }
const to = (character_name: string, relationship: string) => ({
  character_name,
  relationship,
  description: '',
  directional: false,
})
const relationsOf = (relationships: unknown, of = cast) => {
  const { protagonists, supportings } = attachPlotRelationships(of, relationships)
  return [...protagonists, ...supportings].map(({ relationships }: any) =>
    relationships?.map(({ character_name, relationship }: any) => `${relationship}${character_name}`).join(),
  )
}

test.each([
  [
    'each character gets those that AI has listed under its name',
    { 苏晴: [to('沈渡', '师')], 船工: [to('苏晴', '友')] },
    [undefined, '师沈渡', '友苏晴'],
  ],
  [
    'a relation to somebody who is not among the characters is dropped',
    { 苏晴: [to('路人', '友'), to('船工', '友')] },
    [undefined, '友船工', undefined],
  ],
  [
    'relations listed under an unknown name go to the first protagonist',
    { 路人: [to('苏晴', '友')], 过客: [to('船工', '敌')] },
    ['友苏晴,敌船工', undefined, undefined],
  ],
  [
    'relations listed under an unknown name are dropped if the first protagonist, who would get them, already has others',
    { 沈渡: [to('船工', '徒')], 路人: [to('苏晴', '友')] },
    ['徒船工', undefined, undefined],
  ],
  [
    'relations listed under an unknown name go to the first protagonist if the list for this protagonist is empty',
    { 沈渡: [], 路人: [to('苏晴', '友')] },
    ['友苏晴', undefined, undefined],
  ],
  [
    'a list that was sent as a record with numbers as keys can be read, too',
    { 苏晴: { 0: to('沈渡', '师'), 2: to('船工', '友') } },
    [undefined, '师沈渡,友船工', undefined],
  ],
  ['nothing changes if AI has sent an empty list', [], [undefined, undefined, undefined]],
  ['nothing changes if AI has sent no relations at all', null, [undefined, undefined, undefined]],
])('when the relations that AI has written are added to the characters, %s', (_, relationships, expected) => {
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
  const related = attachPlotRelationships(cast, { 苏晴: [to('沈渡', '师'), to('船工', '友')] })
  const relations = (changed: typeof related) => changed.protagonists.at(-1)?.relationships
  const [first] = related.protagonists
  expect(relations(replaceOrRemove(related, first!, { name: '沈舟' }))).toEqual([
    to('沈舟', '师'),
    to('船工', '友'),
  ])
  expect(relations(replaceOrRemove(related, first!))).toEqual([to('船工', '友')])
})
