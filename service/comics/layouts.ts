export const pageSize = { width: 768, height: 1344 }

/**
 * The layouts of a comic page. Each row has its height, followed by the widths of its slots (the areas for pictures).
 * All numbers are fractions of the page.
 */
const layoutPlans: Record<string, [name: string, rows: [height: number, ...widths: number[]][]]> = {
  full: ['整页', [[1, 1]]],
  halves: [
    '上下两格',
    [
      [0.5, 1],
      [0.5, 1],
    ],
  ],
  pair: ['左右两格', [[1, 0.5, 0.5]]],
  rows: [
    '三行',
    [
      [0.3, 1],
      [0.4, 1],
      [0.3, 1],
    ],
  ],
  opening: [
    '一大两小',
    [
      [0.6, 1],
      [0.4, 0.5, 0.5],
    ],
  ],
  ending: [
    '两小一大',
    [
      [0.4, 0.45, 0.55],
      [0.6, 1],
    ],
  ],
  grid: [
    '四宫格',
    [
      [0.5, 0.5, 0.5],
      [0.5, 0.5, 0.5],
    ],
  ],
  five: [
    '五格',
    [
      [0.3, 0.5, 0.5],
      [0.4, 1],
      [0.3, 0.5, 0.5],
    ],
  ],
  six: [
    '六宫格',
    [
      [0.34, 0.5, 0.5],
      [0.33, 0.5, 0.5],
      [0.33, 0.5, 0.5],
    ],
  ],
}

const roundFraction = (value: number) => Number(value.toFixed(4))

const sum = (sizes: number[]) => sizes.reduce((total, size) => total + size, 0)

const slotsOf = (rows: [number, ...number[]][]) =>
  rows
    .flatMap(([h, ...widths], row) =>
      widths.map((w, at) => ({
        x: roundFraction(sum(widths.slice(0, at))),
        y: roundFraction(sum(rows.slice(0, row).map(([height]) => height))),
        w,
        h,
      })),
    )
    .map((slot, index) => ({ slot: index + 1, ...slot }))

export const layouts = Object.entries(layoutPlans).map(([layout_code, [name, rows]]) => {
  const layout_json = slotsOf(rows)
  return { layout_code, name, shot_count: layout_json.length, layout_json }
})

export const layoutOf = (code: unknown) => layouts.find(({ layout_code }) => layout_code === code)

/** Returns the position and size of each slot of a layout, in pixels of the page. */
export const boxesOf = (layout: string) =>
  (layoutOf(layout)?.layout_json ?? []).map(({ x, y, w, h }) => ({
    x: Math.round(x * pageSize.width),
    y: Math.round(y * pageSize.height),
    width: Math.round(w * pageSize.width),
    height: Math.round(h * pageSize.height),
  }))

const defaultBox = { x: 0, y: 0, width: pageSize.width, height: pageSize.height / 2 }

/**
 * Returns the position and size of a picture on a comic page. A layout has a fixed number of slots, the areas for
 * pictures. A picture for which there is no slot gets a default position and size.
 */
export const boxOf = (layout: string, slot: number) => boxesOf(layout)[slot] ?? defaultBox
