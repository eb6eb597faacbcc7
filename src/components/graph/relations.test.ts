import { expect, test } from 'vitest'
import { mergeChanges, type Relation } from './useRelations'

/** Each relation is written as two ids and a name: "12 师徒" is the relation of character 1 to character 2. */
const relations = (...written: string[]): Relation[] =>
  written.map((line) => {
    const [pair, relationship] = line.split(' ') as [string, string]
    return { source: pair[0]!, target: pair[1]!, relationship, description: '', directional: false }
  })

test.each([
  ['the user changed nothing', ['12 师徒', '13 旧识'], ['12 师徒'], ['12 师徒'], ['12 师徒', '13 旧识']],
  [
    'the user and the service each changed another relation',
    ['12 师徒', '13 仇人'],
    ['12 师徒', '13 旧识'],
    ['12 父子', '13 旧识'],
    ['12 父子', '13 仇人'],
  ],
  [
    'the user and the service each added a relation',
    ['12 师徒', '13 旧识'],
    [],
    ['23 同门'],
    ['12 师徒', '13 旧识', '23 同门'],
  ],
  ['the user removed a relation', ['12 师徒', '13 旧识'], ['12 师徒'], [], ['13 旧识']],
  ['the service removed a relation', [], ['12 师徒'], ['12 师徒'], []],
  ['the user changed a relation that the service removed', [], ['12 师徒'], ['12 父子'], ['12 父子']],
  [
    'the same two characters have two relations',
    ['12 师徒', '12 仇人'],
    ['12 师徒', '12 仇人'],
    ['12 师徒', '12 父子'],
    ['12 师徒', '12 父子'],
  ],
])('merges unsaved changes with newer relations from the service: %s', (_, now, before, mine, both) => {
  expect(mergeChanges(relations(...now), relations(...before), relations(...mine))).toEqual(
    relations(...both),
  )
})
