/*
 * Builds the two pages of a topic: the list of its answers, and one answer with its comments. Both
 * take the answers from the same sorted list, so the links to the next and previous answer follow
 * the order of the list if the requests have the same `sort`. Answers and comments are rows of one
 * table, and only comments have a `parent_id`.
 */
import { Refusal, type OpenCall } from '../core/call.ts'
import { reactionsOf } from './marks.ts'
import { beginningOf, layoutOf, newestFirst, repliesTo, replyView, authorFields } from './posts.ts'
import type { PostRow, ReplyRow } from './rows.ts'
import { windowOf } from './windows.ts'

function topicOf(call: OpenCall, post: PostRow) {
  const { id, title, body, pictures, author_id, created_at, reply_count } = post
  return {
    id,
    kind: post.kind,
    title,
    body,
    layout: layoutOf('post', id, pictures, title),
    ...authorFields(call.store, author_id),
    created_at,
    answer_count: reply_count,
    reactions: reactionsOf(call, { post_id: id, answer_id: 0 }, post),
  }
}

function answersTo({ store, query }: OpenCall, post: PostRow) {
  const answers = newestFirst(repliesTo(store, post).filter(({ parent_id }) => !parent_id))
  // The answers are already sorted by time and the sort is stable, so answers with equally many
  // likes stay newest first.
  return query.sort === 'new' ? answers : answers.sort((one, other) => other.like_count - one.like_count)
}

const answerView = ({ store }: OpenCall, answer: ReplyRow) => ({
  answer_id: answer.id,
  ...authorFields(store, answer.user_id),
  created_at: answer.created_at,
  layout: layoutOf('answer', answer.id, answer.pictures),
  reply_count: answer.reply_count,
})

export function topicPage(call: OpenCall, post: PostRow) {
  const { items, next_cursor } = windowOf(answersTo(call, post), call.query, ({ id }) => id)
  return {
    topic: topicOf(call, post),
    items: items.map((answer) => ({
      ...answerView(call, answer),
      like_count: answer.like_count,
      favorite_count: answer.favorite_count,
      excerpt: beginningOf(answer),
    })),
    next_cursor,
  }
}

/** Returns an answer with the comments on it. The request names either the answer or one of these comments. */
export function answerPage(call: OpenCall, post: PostRow) {
  const { store, query } = call
  // For a comment, `answer_id` leads to its answer: comment 12 with `answer_id` 7 opens answer 7.
  // If it is 0, the row's own id is used.
  const requestedReply = store.postReplies[query.answer ?? query.reply]
  const answers = answersTo(call, post)
  const index = answers.findIndex(({ id }) => id === (requestedReply?.answer_id || requestedReply?.id))
  // This also refuses a reply that belongs to another post, because `answers` holds only those to
  // this one.
  if (index < 0) throw new Refusal('回答不存在或已删除', 404)
  const answer = answers[index]
  // The neighbours come from the whole sorted list, not from a page of it. An id of 0 means that
  // there is none.
  return {
    topic: topicOf(call, post),
    answer: {
      ...answerView(call, answer),
      body: answer.body,
      reactions: reactionsOf(call, { post_id: post.id, answer_id: answer.id }, answer),
      replies: repliesTo(store, post)
        .filter(({ answer_id }) => answer_id === answer.id)
        .map((row) => replyView(store, row)),
    },
    next_answer_id: answers[index + 1]?.id ?? 0,
    previous_answer_id: answers[index - 1]?.id ?? 0,
  }
}
