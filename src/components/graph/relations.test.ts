import { expect, test } from 'vitest'
import { mergeChanges, newRelation, useRelations, type Relation } from './useRelations'

/** Each relation is written as two ids and a name: "12 师徒" is the relation of character 1 to character 2. */
const relations = (...written: string[]): Relation[] =>
  written.map((line) => {
    const [pair, relationship] = line.split(' ') as [string, string]
    return { source: pair[0]!, target: pair[1]!, relationship, description: '', directional: false }
  })

test.each([
  [
    'a user who has changed nothing yet gets all new relations',
    ['12 师徒', '13 旧识'],
    ['12 师徒'],
    ['12 师徒'],
    ['12 师徒', '13 旧识'],
  ],
  [
    'changes that the user and the service made to different relations are both kept',
    ['12 师徒', '13 仇人'],
    ['12 师徒', '13 旧识'],
    ['12 父子', '13 旧识'],
    ['12 父子', '13 仇人'],
  ],
  [
    'relations that the user and the service added are both kept',
    ['12 师徒', '13 旧识'],
    [],
    ['23 同门'],
    ['12 师徒', '13 旧识', '23 同门'],
  ],
  ['a relation that the user removed stays removed', ['12 师徒', '13 旧识'], ['12 师徒'], [], ['13 旧识']],
  ['a relation that the service removed disappears', [], ['12 师徒'], ['12 师徒'], []],
  [
    'a relation that the user changed is kept, even if the service removed it',
    [],
    ['12 师徒'],
    ['12 父子'],
    ['12 父子'],
  ],
  [
    'if the user edits one of two relations between the same characters, the other one does not change',
    ['12 师徒', '12 仇人'],
    ['12 师徒', '12 仇人'],
    ['12 师徒', '12 父子'],
    ['12 师徒', '12 父子'],
  ],
])(
  'when changes by the user and by the service to the relations between characters are merged, %s',
  (_, now, before, mine, both) => {
    expect(mergeChanges(relations(...now), relations(...before), relations(...mine))).toEqual(
      relations(...both),
    )
  },
)

test('a new relation that was saved after the page had closed no longer counts as unsaved when the page opens again', () => {
  const closed = useRelations()
  closed.add({ ...newRelation(1), relationship: '师徒', target: 2 })
  const reopened = useRelations()
  reopened.setStored(relations('12 师徒'))
  reopened.restoreChanges(closed.unsaved.value!)
  expect(reopened.unsaved.value).toBeNull()
})

test('a new relation that was saved after the page had closed disappears if the service deletes it later', () => {
  const closed = useRelations()
  closed.add({ ...newRelation(1), relationship: '师徒', target: 2 })
  const reopened = useRelations()
  reopened.setStored(relations('12 师徒'))
  reopened.restoreChanges(closed.unsaved.value!)
  reopened.setStored([])
  expect(reopened.rows.value).toEqual([])
})

test('relations stay in their places while the user edits them, if they are loaded again but have not changed', () => {
  const { setStored, rows, remove, add } = useRelations()
  setStored(relations('12 师徒', '13 旧识'))
  remove(rows.value[0]!)
  add(relations('12 仇人')[0]!)
  setStored(relations('12 师徒', '13 旧识'))
  expect(rows.value).toEqual(relations('13 旧识', '12 仇人'))
})
