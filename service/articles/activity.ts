import type { Call } from '../core/call.ts'
import { timeOfMark, type Marks } from '../core/marks.ts'
import { rowsOf } from '../core/rows.ts'
import { hoursAgo, timeText } from '../core/times.ts'

/** Returns all worlds, stories, characters and moments (short posts by characters). */
function creationsIn({ store }: Call) {
  const creations = [
    ...rowsOf(store.worlds).map((row) => ({
      ...row,
      source_type: 'worldview',
      title: row.name,
      cover_image: row.map_image_cover,
    })),
    ...rowsOf(store.worldStories).map((row) => ({ ...row, source_type: 'story' })),
    ...rowsOf(store.ocCharacters).map((row) => ({
      ...row,
      source_type: 'character',
      title: row.name,
      cover_image: row.portrait_thumb_url,
    })),
    ...rowsOf(store.moments).map((row) => ({
      ...row,
      source_type: 'moment',
      user_id: store.ocCharacters[row.character_id]?.user_id,
      title: row.content,
      cover_image: row.thumb_url,
    })),
  ]
  return creations.map(({ id, user_id, source_type, title, cover_image }) => ({
    id,
    user_id,
    source_type,
    source_id: id,
    title,
    cover_image,
  }))
}
type Creation = ReturnType<typeof creationsIn>[number]

/** Worlds, stories and characters of other users fill the signed-in user's lists of comments, likes and favourites. */
const isExample = ({ user }: Call, { user_id, source_type }: Creation) =>
  user_id !== user.id && source_type !== 'moment'

/**
 * Returns the creations that the user has marked, and examples. `marks` has one entry for each type. `marked_at` is 0
 * for examples.
 */
const markedCreations = (call: Call, marks: Record<string, Marks>) =>
  creationsIn(call).flatMap((creation) => {
    const { id, source_type, source_id, title, cover_image } = creation
    const [ofType = {}, key] = [marks[source_type], `${call.user.id}:${id}`]
    if (!(ofType[key] ?? isExample(call, creation))) return []
    return { id, source_type, source_id, title, cover_image, marked_at: timeOfMark(ofType, key) }
  })

/** Returns the rows of `table` that the user has liked or saved. */
const markedRows = <Row extends object>({ user }: Call, marks: Marks, table: Record<string, Row>) =>
  Object.keys(marks).flatMap((key) => {
    const [userId, id] = key.split(':') as [string, string]
    const row = marks[key] && userId === String(user.id) && table[id]
    return row ? { ...row, marked_at: timeOfMark(marks, key) } : []
  })

const byNewestMark = (one: { marked_at: number }, other: { marked_at: number }) =>
  other.marked_at - one.marked_at

const byNewest = (one: { created_at: string }, other: { created_at: string }) =>
  other.created_at.localeCompare(one.created_at)

export function commentsOf(call: Call) {
  const { store, user } = call
  const onArticles = rowsOf(store.articleComments)
    .filter((row) => row.user_id === user.id && row.status)
    .map(({ id, article_id, created_at, content, like_count }) => ({
      id,
      source_type: 'article',
      source_id: article_id,
      article_id,
      created_at,
      content,
      like_count,
      article_title: store.articles[article_id].title,
    }))
  const creations = creationsIn(call)
  const onCreations = rowsOf(store.comments).flatMap(
    ({ id, target, user_id, created_at, content, like_count }) => {
      if (user_id !== user.id) return []
      const found = creations.find(({ source_type, source_id }) => target === `${source_type}:${source_id}`)
      if (!found) return []
      const { source_type, source_id, title } = found
      return { id, source_type, source_id, created_at, content, like_count, article_title: title }
    },
  )
  const examples = creations
    .filter((creation) => isExample(call, creation))
    .map(({ id, source_type, source_id, title }, index) => ({
      // Negative, so that it differs from the ids of the user's own comments.
      id: -id,
      source_type,
      source_id,
      created_at: hoursAgo(index * 31 + 2),
      content: '读完坐了很久。想知道后来那盏灯是谁点的。',
      like_count: index,
      article_title: title,
    }))
  return [...onArticles, ...onCreations, ...examples]
    .sort(byNewest)
    .map((row) => ({ ...row, username: user.username }))
}

export function likesOf(call: Call) {
  const { store } = call
  const marks = {
    worldview: store.likedWorlds,
    story: store.likedStories,
    character: store.likedCharacters,
    moment: store.likedMoments,
  }
  const likes = [
    ...markedRows(call, store.commentLikes, store.articleComments).map(
      ({ id, user_id, article_id, content, marked_at }) => ({
        id,
        like_type: 'comment',
        source_type: 'article',
        source_id: article_id,
        username: store.users[user_id].username,
        content,
        article_title: store.articles[article_id].title,
        marked_at,
      }),
    ),
    ...markedRows(call, store.likes, store.articles).map(
      ({ id, title, view_count, comment_count, marked_at }) => ({
        id,
        like_type: 'article',
        source_type: 'article',
        source_id: id,
        title,
        view_count,
        comment_count,
        marked_at,
      }),
    ),
    ...markedCreations(call, marks).map((row, index) => ({
      ...row,
      like_type: row.source_type,
      comment_count: index,
    })),
  ]
  return likes.sort(byNewestMark).map((row, index) => ({
    ...row,
    liked_at: row.marked_at ? timeText(row.marked_at) : hoursAgo(index * 11 + 0.5),
  }))
}

export function favoritesOf(call: Call) {
  const { store } = call
  const marks = { worldview: store.keptWorlds, story: store.keptStories, character: store.keptCharacters }
  return [
    ...markedRows(call, store.favorites, store.articles).map(
      ({ id, title, cover_image, comment_count, marked_at }) => ({
        id,
        source_type: 'article',
        source_id: id,
        title,
        cover_image,
        comment_count,
        marked_at,
      }),
    ),
    ...markedCreations(call, marks),
  ].sort(byNewestMark)
}
