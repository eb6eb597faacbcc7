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

export function reactionsTo(call: OpenCall, { liked, kept }: Marks, marked: Marked) {
  const is_liked = Boolean(liked[keyOf(call, marked)])
  const is_favorite = Boolean(kept[keyOf(call, marked)])
  return {
    is_liked,
    like_count: marked.like_count + Number(is_liked),
    is_favorite,
    favorite_count: Math.round(marked.like_count / 3) + Number(is_favorite),
  }
}
