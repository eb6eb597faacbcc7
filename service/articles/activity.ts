import type { Call } from '../core/call.ts'
import { rowsOf } from '../core/rows.ts'
import { hoursAgo } from '../core/times.ts'

/**
 * Worlds, stories and characters of other users. They fill the signed-in user's lists of comments, likes and
 * favourites.
 */
function creationsOfOthers({ store, user }: Call) {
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
}

/** Returns the ids that the user has liked or saved. The keys of `marks` have the form `user:id`. */
const markedIds = ({ user }: Call, marks: Record<string, boolean>) =>
  Object.keys(marks).flatMap((key) => (marks[key] && key.startsWith(`${user.id}:`) ? key.split(':')[1] : []))

const markedArticles = (call: Call, marks: Record<string, boolean>) =>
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
  const onCreations = creationsOfOthers(call).map(({ id, source_type, source_id, title }, index) => ({
    id,
    source_type,
    source_id,
    created_at: hoursAgo(index * 31 + 2),
    content: '读完坐了很久。想知道后来那盏灯是谁点的。',
    like_count: index,
    article_title: title,
  }))
  return [...onArticles, ...onCreations].sort(byNewest).map((row) => ({ ...row, username: user.username }))
}

export function likesOf(call: Call) {
  const { store } = call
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
    ...creationsOfOthers(call).map((row, index) => ({
      ...row,
      like_type: row.source_type,
      comment_count: index,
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
  ]
  return likes.map((row, index) => ({ ...row, liked_at: hoursAgo(index * 11 + 0.5) }))
}

export const favoritesOf = (call: Call) => [
  ...creationsOfOthers(call),
  ...markedArticles(call, call.store.favorites).map(({ id, title, cover_image, comment_count }) => ({
    id,
    source_type: 'article',
    source_id: id,
    title,
    cover_image,
    comment_count,
  })),
]
