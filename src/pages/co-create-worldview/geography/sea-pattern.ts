interface CellPosition {
  x: number
  y: number
  rows: number
  cols: number
  /** The centre of the continent. */
  cx: number
  cy: number
  /** The distance from the centre of the continent to its corners. */
  cornerDistance: number
  /** The distance from the centre of the continent to the cell at `x` and `y`. */
  centreDistance: number
}
type SeaName = string | false

const strait = '中央海峡'
const outerSea = '外海'
const innerSea = '内海'

const isInMiddleOf = (value: number, count: number) => {
  const half = Math.floor(count / 2)
  return value === half - 1 || value === half
}
const isBetween = (value: number, from: number, to: number) => value > from && value < to

/** Returns a number from 0 to 1 that looks random, but is always the same for the same cell. */
const noise = (x: number, y: number) => Math.abs((43758.5453 * Math.sin(12.9898 * x + 78.233 * y)) % 1)

function isOnIsland({ x, y, cx, cy, cornerDistance }: CellPosition) {
  const islands = [
    [0.5 * cx, cy, 0.25],
    [1.5 * cx, 0.7 * cy, 0.2],
    [cx, 1.5 * cy, 0.2],
  ] as const
  return islands.some(
    ([centreX, centreY, radius]) => Math.hypot(x - centreX, y - centreY) < radius * cornerDistance,
  )
}

function isOnLavaBand({ x, y, rows, cols }: CellPosition) {
  const bands = [
    [0.3, 0.2],
    [0.5, 0.1],
    [0.7, 0.2],
  ] as const
  return bands.some(
    ([height, edge]) => Math.abs(y - height * rows) < 1.5 && isBetween(x, edge * cols, (1 - edge) * cols),
  )
}

/**
 * Decides which cells of a continent's map are sea, by keywords in the name of the continent. The first pattern with
 * a matching keyword counts.
 */
const patterns: [keywords: string[], sea: (position: CellPosition) => SeaName][] = [
  [['南北'], ({ y, rows }) => isInMiddleOf(y, rows) && strait],
  [['东西'], ({ x, cols }) => isInMiddleOf(x, cols) && strait],
  [['环形'], ({ centreDistance, cornerDistance }) => centreDistance < 0.35 * cornerDistance && innerSea],
  [
    ['内海', '环绕'],
    ({ centreDistance, cornerDistance }) =>
      (centreDistance < 0.2 * cornerDistance && innerSea) ||
      (centreDistance > 0.75 * cornerDistance && outerSea),
  ],
  [['月牙'], ({ x, y, cx, cy }) => x > cx + 0.6 * Math.abs(y - cy) && outerSea],
  [['十字'], ({ x, y, cx, cy }) => Math.abs(x - cx) > 1.5 && Math.abs(y - cy) > 1.5 && outerSea],
  [['碎片'], ({ x, y }) => noise(x, y) > 0.6 && '裂隙海'],
  [['群岛', '岛弧'], (position) => !isOnIsland(position) && outerSea],
  [['半岛'], ({ x, cols }) => x > 0.6 * cols && outerSea],
  [['火山'], (position) => !isOnLavaBand(position) && outerSea],
]

/**
 * Tells whether a cell of a continent's map is sea, and what that sea is called. This depends on keywords in the
 * continent's `name`, such as 群岛 (islands). `x` and `y` do not count the border of the map, which is all sea.
 */
export function seaCellPattern(x: number, y: number, rows: number, cols: number, name: string) {
  const cx = (cols - 1) / 2
  const cy = (rows - 1) / 2
  const position = {
    x,
    y,
    rows,
    cols,
    cx,
    cy,
    cornerDistance: Math.hypot(cx, cy),
    centreDistance: Math.hypot(x - cx, y - cy),
  }
  const pattern = patterns.find(([keywords]) => keywords.some((keyword) => name.includes(keyword)))
  const sea_name = pattern?.[1](position) || ''
  return { is_sea: sea_name !== '', sea_name }
}
