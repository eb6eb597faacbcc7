/** What users like or have among their favorites. Each key consists of the user's id and that of the row: `1:5`. */
export type Marks = Record<string, boolean>

/** When the marks were added, in milliseconds. The example data has no times. */
const timesOfMarks = new WeakMap<Marks, Record<string, number>>()
export const timeOfMark = (marks: Marks, key: string) => timesOfMarks.get(marks)?.[key] ?? 0

/** Adds or removes a mark. Returns true if it was added. */
export function toggleMark(marks: Marks, key: string) {
  timesOfMarks.set(marks, { ...timesOfMarks.get(marks), [key]: Date.now() })
  return (marks[key] = !marks[key])
}
