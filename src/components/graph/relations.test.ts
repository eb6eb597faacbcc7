import { expect, test } from 'vitest'
import { changedAlike, type Relation } from './useRelations'

/** Written "pair relationship": "12 师徒" is what 1 is to 2. */
const relations = (...written: string[]): Relation[] =>
  written.map((line) => {
    const [pair, relationship] = line.split(' ') as [string, string]
    return { source: pair[0]!, target: pair[1]!, relationship, description: '', directional: false }
  })

test.each([
  ['nothing was changed here', ['12 师徒', '13 旧识'], ['12 师徒'], ['12 师徒'], ['12 师徒', '13 旧识']],
  [
    'each changed another one',
    ['12 师徒', '13 仇人'],
    ['12 师徒', '13 旧识'],
    ['12 父子', '13 旧识'],
    ['12 父子', '13 仇人'],
  ],
  ['one was added on both sides', ['12 师徒', '13 旧识'], [], ['23 同门'], ['12 师徒', '13 旧识', '23 同门']],
  ['one was removed here', ['12 师徒', '13 旧识'], ['12 师徒'], [], ['13 旧识']],
  ['one was removed there', [], ['12 师徒'], ['12 师徒'], []],
  ['one was removed there and changed here', [], ['12 师徒'], ['12 父子'], ['12 父子']],
  [
    'two join the same pair',
    ['12 师徒', '12 仇人'],
    ['12 师徒', '12 仇人'],
    ['12 师徒', '12 父子'],
    ['12 师徒', '12 父子'],
  ],
])('relations that were changed in two places: %s', (_, now, before, mine, both) => {
  expect(changedAlike(relations(...now), relations(...before), relations(...mine))).toEqual(
    relations(...both),
  )
})
