import { listOrEmpty, recordOrEmpty } from '@/api/replies'
import { numberIn, textIn } from './read-values'

export type Point = readonly [x: number, y: number]

/** The outer ends of the six axes, in per cent of the chart's width and height. */
export const vertices: Point[] = [
  [50, 0],
  [100, 25],
  [100, 75],
  [50, 100],
  [0, 75],
  [0, 25],
]
const defaultLabels = ['文字流畅', '描写生动', '用词精准', '节奏把控', '情感表达', '画面感']

/** The scores in the order of the axes. A missing score is undefined, and has no point in the chart. */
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

/**
 * Reads the scores from an AI's reply, or returns undefined if there are none. `names` maps the fields of the reply
 * to the names in the chart.
 */
export function readRadar(value: unknown, names: Record<string, string>): Radar | undefined {
  const record = recordOrEmpty(value)
  const labels = listOrEmpty(record.维度)
  const areas = Object.entries(names).map(([key, name]) => ({
    name,
    scores: listOrEmpty(record[key]).map(numberIn),
  }))
  if (!areas.some(({ scores }) => radarPoints(scores).length)) return undefined
  return { labels: defaultLabels.map((usual, axis) => textIn(labels[axis]) ?? usual), areas }
}
