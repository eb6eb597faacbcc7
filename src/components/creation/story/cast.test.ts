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
  ['by name', { 苏晴: [to('沈渡', '师')], 船工: [to('苏晴', '友')] }, [undefined, '师沈渡', '友苏晴']],
  ['to nobody', { 苏晴: [to('路人', '友'), to('船工', '友')] }, [undefined, '友船工', undefined]],
  [
    'from nobody',
    { 路人: [to('苏晴', '友')], 过客: [to('船工', '敌')] },
    ['友苏晴,敌船工', undefined, undefined],
  ],
  [
    'from nobody, beside own ones',
    { 沈渡: [to('船工', '徒')], 路人: [to('苏晴', '友')] },
    ['徒船工', undefined, undefined],
  ],
  [
    'from nobody, beside an empty list of their own',
    { 沈渡: [], 路人: [to('苏晴', '友')] },
    ['友苏晴', undefined, undefined],
  ],
  [
    'a list with gaps',
    { 苏晴: { 0: to('沈渡', '师'), 2: to('船工', '友') } },
    [undefined, '师沈渡,友船工', undefined],
  ],
  ['an empty record', [], [undefined, undefined, undefined]],
  ['none', null, [undefined, undefined, undefined]],
])('relations: %s', (_, relationships, expected) => {
  expect(relationsOf(relationships)).toEqual(expected)
})

test('of two characters of one name the later one is meant', () => {
  const twins = { protagonists: [{ name: '沈渡' }, { name: '苏晴' }], supportings: [{ name: '沈渡' }] }
  expect(relationsOf({ 沈渡: [to('苏晴', '友')] }, twins)).toEqual([undefined, undefined, '友苏晴'])
})

test('what the service says of a character stays, also when relations are taken off', () => {
  const told = { name: '沈渡', current_status: '守灯', relationships: [to('苏晴', '友')] }
  const read = readCast({ protagonists: { 0: told }, supportings: null })
  expect(read).toEqual({ protagonists: [told], supportings: [] })
  expect(withoutRelations(read).protagonists).toEqual([{ name: '沈渡', current_status: '守灯' }])
})

test('relations follow a character to another name, and go with it', () => {
  const related = withRelations(cast, { 苏晴: [to('沈渡', '师'), to('船工', '友')] })
  const relations = (changed: typeof related) => changed.protagonists.at(-1)?.relationships
  const [first] = related.protagonists
  expect(relations(replaceCharacter(related, first!, { name: '沈舟' }))).toEqual([
    to('沈舟', '师'),
    to('船工', '友'),
  ])
  expect(relations(replaceCharacter(related, first!))).toEqual([to('船工', '友')])
})
