import type { Call } from '../core/call.ts'
import { rowsOf } from '../core/rows.ts'
import { hoursAgo } from '../core/times.ts'

/** The keys have the form `user:id`. */
type Marks = Record<string, boolean>

/**
 * Worlds, stories and characters of other users. They fill the signed-in user's lists of comments, likes and
 * favourites. What the user has marked in `marks`, which has one entry for each type, comes first.
 */
function creationsOfOthers({ store, user }: Call, marks: Record<string, Marks> = {}) {
  const isMarked = ({ id, source_type }: { id: number; source_type: string }) =>
    Boolean(marks[source_type]?.[`${user.id}:${id}`])
  const made = [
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
  ]
  return made
    .filter(({ user_id }) => user_id !== user.id)
    .map(({ id, source_type, title, cover_image }) => ({
      id,
      source_type,
      source_id: id,
      title,
      cover_image,
    }))
    .sort((one, other) => Number(isMarked(other)) - Number(isMarked(one)))
}

/** Returns the ids that the user has liked or saved. */
const markedIds = ({ user }: Call, marks: Marks) =>
  Object.keys(marks).flatMap((key) => (marks[key] && key.startsWith(`${user.id}:`) ? key.split(':')[1] : []))

const markedArticles = (call: Call, marks: Marks) =>
  markedIds(call, marks).flatMap((id) => call.store.articles[id] ?? [])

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
  const creations = creationsOfOthers(call)
  const onCreations = rowsOf(store.comments).flatMap(
    ({ id, target, user_id, created_at, content, like_count }) => {
      const found = creations.find(({ source_type, source_id }) => target === `${source_type}:${source_id}`)
      if (!found || user_id !== user.id) return []
      const { source_type, source_id, title } = found
      return { id, source_type, source_id, created_at, content, like_count, article_title: title }
    },
  )
  const examples = creations.map(({ id, source_type, source_id, title }, index) => ({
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
  const marks = { worldview: store.likedWorlds, story: store.likedStories, character: store.likedCharacters }
  const comments = markedIds(call, store.commentLikes).flatMap((id) => store.articleComments[id] ?? [])
  const likes = [
    ...comments.map(({ id, user_id, article_id, content }) => ({
      id,
      like_type: 'comment',
      source_type: 'article',
      source_id: article_id,
      username: store.users[user_id].username,
      content,
      article_title: store.articles[article_id].title,
    })),
    ...markedArticles(call, store.likes).map(({ id, title, view_count, comment_count }) => ({
      id,
      like_type: 'article',
      source_type: 'article',
      source_id: id,
      title,
      view_count,
      comment_count,
    })),
    ...creationsOfOthers(call, marks).map((row, index) => ({
      ...row,
      like_type: row.source_type,
      comment_count: index,
    })),
  ]
  return likes.map((row, index) => ({ ...row, liked_at: hoursAgo(index * 11 + 0.5) }))
}

export function favoritesOf(call: Call) {
  const { store } = call
  const marks = { worldview: store.keptWorlds, story: store.keptStories, character: store.keptCharacters }
  return [
    ...markedArticles(call, store.favorites).map(({ id, title, cover_image, comment_count }) => ({
      id,
      source_type: 'article',
      source_id: id,
      title,
      cover_image,
      comment_count,
    })),
    ...creationsOfOthers(call, marks),
  ]
}
