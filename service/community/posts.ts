import type { Store } from '../core/call.ts'
import { rowsOf } from '../core/rows.ts'
import type { PostRow, ReplyRow } from './rows.ts'

/**
 * Sorts by time instead of id. Tests can copy posts with `/__service/fill`: a copy gets a new id, but keeps the time
 * of the original.
 */
export const newestFirst = <Row extends { created_at: string }>(rows: Row[]) =>
  rows.sort((one, other) =>
    one.created_at < other.created_at ? 1 : one.created_at > other.created_at ? -1 : 0,
  )

/** Returns the posts of one kind, the newest first. `circle` stands for topics and requests for help. */
export const postsOfKind = (store: Store, kind = 'all') =>
  newestFirst(
    rowsOf(store.posts).filter(
      (post) => kind === 'all' || kind === post.kind || (kind === 'circle' && post.kind !== 'manuscript'),
    ),
  )

export function authorFields(store: Store, id: number) {
  const { username = '', avatar = '' } = store.users[id] ?? {}
  return { author: username, author_id: id, author_avatar: avatar }
}

const shortened = (text: string, length: number) => {
  const characters = [...text]
  return characters.length > length ? `${characters.slice(0, length).join('')}…` : text
}
export const beginningOf = ({ body }: { body: string }, length = 120) =>
  shortened(body.replace(/\s+/g, ' '), length)
export const excerptOf = ({ body }: { body: string }) => shortened(body.split('\n')[0], 120)

/**
 * A post as the feeds of the app show it. Some topics appear there with the text and author of one of their answers.
 */
export function feedRow(store: Store, post: PostRow) {
  const answer = store.postReplies[post.answer_id]
  const { id, kind, title, category, created_at, reply_count, like_count, favorite_count } = post
  return {
    id,
    kind,
    answer_id: answer ? post.answer_id : 0,
    title,
    category,
    excerpt: excerptOf(answer ?? post),
    ...authorFields(store, answer?.user_id ?? post.author_id),
    image_url: post.pictures[0] ?? '',
    created_at,
    reply_count: answer?.reply_count ?? reply_count,
    answer_count: reply_count,
    like_count,
    favorite_count,
    help_bounty: post.help?.gross ?? 0,
  }
}

export const templateFor = (pictures: number) => (pictures > 2 ? 'gallery' : pictures ? 'cover' : 'journal')

/** The layout of a post or answer, with the addresses from which its pictures can be loaded. */
export const layoutOf = (kind: 'post' | 'answer', id: number, pictures: string[], title = '') => ({
  template: templateFor(pictures.length),
  title,
  image_count: pictures.length,
  images: pictures.map(
    (_, index) => `/api/writing_community.php?action=${kind}_image&${kind}=${id}&index=${index}`,
  ),
})

export function listedPost(store: Store, post: PostRow) {
  const { id, kind, title, created_at, reply_count, help, judged } = post
  return {
    id,
    kind,
    title,
    excerpt: excerptOf(post),
    ...authorFields(store, post.author_id),
    layout: layoutOf('post', id, post.pictures, title),
    created_at,
    reply_count,
    ...(help && { help_state: help.state, help_bounty: help.gross }),
    ...(judged && {
      manuscript_excerpt: beginningOf(post, 200),
      editor_note: judged.editor_note,
      vote_count: judged.votes[1] + judged.votes[-1],
    }),
  }
}

export const repliesTo = (store: Store, post: PostRow) =>
  rowsOf(store.postReplies)
    .filter(({ post_id }) => post_id === post.id)
    .sort((one, other) => (one.created_at < other.created_at ? -1 : 1))

export const replyView = (store: Store, { id, parent_id, user_id, body, created_at }: ReplyRow) => ({
  id,
  parent_id,
  ...authorFields(store, user_id),
  body,
  created_at,
})
