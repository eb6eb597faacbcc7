/** The rows with one of them at another place. */
export function withMoved<T>(rows: readonly T[], from: number, to: number): T[] {
  const moved = [...rows]
  moved.splice(to, 0, ...moved.splice(from, 1))
  return moved
}

/** Where a row belongs that was dragged so many places from where it stood. */
export const placeAfter = (start: number, places: number, count: number) =>
  Math.max(0, Math.min(Math.round(start + places), count - 1))
