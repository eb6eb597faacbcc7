export function withRowMoved<T>(rows: readonly T[], from: number, to: number): T[] {
  const moved = [...rows]
  moved.splice(to, 0, ...moved.splice(from, 1))
  return moved
}

/** The new index of a row that was dragged over `rowsCrossed` other rows, in a list of `count` rows. */
export const indexAfterDrag = (start: number, rowsCrossed: number, count: number) =>
  Math.max(0, Math.min(Math.round(start + rowsCrossed), count - 1))
