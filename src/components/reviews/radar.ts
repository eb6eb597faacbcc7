import { listOrEmpty, recordOrEmpty } from '@/api/replies'
import { numberIn, textIn } from './read-values'

export type Point = readonly [x: number, y: number]

/** Where the six axes end, in per cent of the chart. */
export const vertices: Point[] = [
  [50, 0],
  [100, 25],
  [100, 75],
  [50, 100],
  [0, 75],
  [0, 25],
]
const usualLabels = ['文字流畅', '描写生动', '用词精准', '节奏把控', '情感表达', '画面感']

/** By axis; a score that is missing has no point. */
export type Scores = (number | undefined)[]

export interface Radar {
  labels: string[]
  areas: { name: string; scores: Scores }[]
}

const rounded = (value: number) => Math.round(value * 10) / 10

export function radarPoints(scores: Scores): Point[] {
  return vertices.flatMap(([x, y], axis): Point[] => {
    const score = scores[axis]
    if (score === undefined) return []
    const share = Math.min(Math.max(score, 0), 100) / 100
    return [[rounded(50 + (x - 50) * share), rounded(50 + (y - 50) * share)]]
  })
}

/** `names` says how each list of scores is shown. Undefined when none of them holds any. */
export function readRadar(value: unknown, names: Record<string, string>): Radar | undefined {
  const record = recordOrEmpty(value)
  const labels = listOrEmpty(record.维度)
  const areas = Object.entries(names).map(([key, name]) => ({
    name,
    scores: listOrEmpty(record[key]).map(numberIn),
  }))
  if (!areas.some(({ scores }) => radarPoints(scores).length)) return undefined
  return { labels: usualLabels.map((usual, axis) => textIn(labels[axis]) ?? usual), areas }
}
