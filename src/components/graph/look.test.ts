import { expect, test } from 'vitest'
import { separateNodes } from './separate-nodes'
import { stretchToFit } from './stretch-to-fit'
import { separateParallelLines } from './graph-look'
import { labelOf } from './name-label'
import type { Relation } from './useRelations'

test.each([
  ['沈渡', '沈渡'],
  ['Alice', 'Alice'],
  ['人物100', '人物\n100'],
  ['掌灯的孩子', '掌灯的\n孩子'],
  ['渡口最后一位守灯人', '渡口最\n后一…'],
])(
  'in the relationship graph, where long names are broken into lines and cut off, the character %s is labelled %j',
  (name, label) => expect(labelOf(name)).toBe(label),
)

test('several relations between the same two characters are drawn as separate lines, whatever their direction', () => {
  const relations = ['12', '12', '21'].map((pair): Relation => {
    const [source, target] = [...pair] as [string, string]
    return { source, target, relationship: '', description: '', directional: false }
  })
  const sides = relations.map((relation) => {
    const { type, roundness } = separateParallelLines(relation, relations).smooth as {
      type: string
      roundness: number
    }
    return roundness * (type === 'curvedCW' ? 1 : -1) * (relation.source === '1' ? 1 : -1)
  })
  expect(new Set(sides).size).toBe(3)
})

test.each([
  ['one person', [[0, 0]]],
  [
    'two people side by side',
    [
      [0, 0],
      [90, 0],
    ],
  ],
  [
    'two people one above the other',
    [
      [0, 0],
      [0, 90],
    ],
  ],
  [
    'three people',
    [
      [0, 0],
      [90, 0],
      [0, 90],
    ],
  ],
])(
  'when the relationship graph of %s is fitted to a phone held upright, the graph does not become flatter',
  (_, points) => {
    const places = Object.fromEntries(points.map(([x, y], id) => [id, { x: x!, y: y! }]))
    const drawn = Object.values(stretchToFit(places, 2))
    const heights = drawn.map(({ y }) => y)
    expect(drawn.every(({ x, y }) => Number.isFinite(x) && Number.isFinite(y))).toBe(true)
    expect(Math.max(...heights)).toBeGreaterThanOrEqual(Math.max(...points.map(([, y]) => y!)))
  },
)

test('in a small relationship graph on a phone held upright, no portrait covers another one or its name', () => {
  // The layout by the graph library for four people without relations.
  const layout = { 41: { x: -8, y: -83 }, 43: { x: 1, y: 18 }, 44: { x: -76, y: 58 }, 45: { x: 92, y: 26 } }
  const [width, height] = [72, 92]
  const sizes = Object.fromEntries(Object.keys(layout).map((id) => [id, { width, height }]))
  const overlapsIn = (places: { x: number; y: number }[]) =>
    places.flatMap(({ x, y }, index) =>
      places
        .slice(index + 1)
        .filter((other) => Math.abs(x - other.x) < width - 1 && Math.abs(y - other.y) < height - 1),
    )
  const stretched = stretchToFit(layout, 2)
  expect(overlapsIn(Object.values(stretched))).not.toEqual([])
  expect(overlapsIn(Object.values(separateNodes(stretched, sizes)))).toEqual([])
})
