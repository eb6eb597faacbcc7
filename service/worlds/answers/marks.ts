import type { Call, OpenCall } from '../../core/call.ts'

/** Likes and favorites (`kept`). Each key consists of the user's id and the id of the liked row: `1:5`. */
interface Marks {
  liked: Record<string, boolean>
  kept: Record<string, boolean>
}
interface Marked {
  id: number
  like_count: number
}

const keyOf = ({ user }: OpenCall, { id }: Marked) => `${user?.id}:${id}`

/** Adds or removes the user's like or favorite. Returns true if it was added. */
export function toggle(call: Call, marks: Record<string, boolean>, marked: Marked) {
  const key = keyOf(call, marked)
  return (marks[key] = !marks[key])
}

/** Counts the users who have given a row their like or favorite. */
const countMarks = (marks: Record<string, boolean>, { id }: Marked) =>
  Object.keys(marks).filter((key) => marks[key] && key.endsWith(`:${id}`)).length

export const reactionsTo = (call: OpenCall, { liked, kept }: Marks, marked: Marked) => ({
  is_liked: Boolean(liked[keyOf(call, marked)]),
  like_count: marked.like_count + countMarks(liked, marked),
  is_favorite: Boolean(kept[keyOf(call, marked)]),
  favorite_count: Math.round(marked.like_count / 3) + countMarks(kept, marked),
})
