import type { Call, OpenCall } from '../../core/call.ts'
import { toggleMark, type Marks } from '../../core/marks.ts'

/** Likes and favorites (`kept`). */
interface Reactions {
  liked: Marks
  kept: Marks
}
interface Marked {
  id: number
  like_count: number
}

const keyOf = ({ user }: OpenCall, { id }: Marked) => `${user?.id}:${id}`

/** Adds or removes the user's like or favorite. Returns true if it was added. */
export const toggle = (call: Call, marks: Marks, marked: Marked) => toggleMark(marks, keyOf(call, marked))

/** Counts the users who have given a row their like or favorite. */
const countMarks = (marks: Marks, { id }: Marked) =>
  Object.keys(marks).filter((key) => marks[key] && key.endsWith(`:${id}`)).length

export const reactionsTo = (call: OpenCall, { liked, kept }: Reactions, marked: Marked) => ({
  is_liked: Boolean(liked[keyOf(call, marked)]),
  like_count: marked.like_count + countMarks(liked, marked),
  is_favorite: Boolean(kept[keyOf(call, marked)]),
  favorite_count: Math.round(marked.like_count / 3) + countMarks(kept, marked),
})
