import { ok, withoutLogin, Refusal, type Call, type Endpoint, type OpenCall } from '../../core/call.ts'
import { fileAt } from '../../core/files.ts'
import { rowsOf } from '../../core/rows.ts'
import { callsPage } from '../calls.ts'
import { detailOf } from '../details.ts'
import { answerPage, topicPage } from '../discussions.ts'
import { createAnswer, createPost, previewOf } from '../drafts.ts'
import { sendGift } from '../gifts.ts'
import { challenge, choose, updateHelpState } from '../help.ts'
import { communityPage, feedPage, rankedPage } from '../lists.ts'
import { react, vote } from '../marks.ts'
import { feedRow, postsOfKind } from '../posts.ts'
import { restrictionOf } from '../restrictions.ts'
import type { PostRow } from '../rows.ts'
import { findReply, createReply, report } from '../talk.ts'

function postOf({ store }: OpenCall, id: unknown) {
  const post = store.posts[String(id)]
  if (!post) throw new Refusal('内容不存在或已删除', 404)
  updateHelpState(store, post)
  return post
}

/** Creates an action on the post that the request names in `post_id`. The user must be signed in. */
const postAction = (act: (call: Call, post: PostRow) => unknown) => (call: Call) =>
  ok(act(call, postOf(call, call.body.post_id)))

/** Creates an action that loads a post or a part of it. Visitors can use it without a login. */
const postPage = (read: (call: OpenCall, post: PostRow) => unknown) =>
  withoutLogin((call) => ok(read(call, postOf(call, call.query.id))))

function pictureOf({ store, query }: OpenCall, owner?: { pictures: string[] }) {
  const file = fileAt(store, owner?.pictures[Number(query.index)] ?? '')
  if (!file) throw new Refusal('图片不存在', 404, 404)
  return file
}

export const writingCommunity: Endpoint = {
  /**
   * The writing community always sends the parameter `mine`, even without a value. Requests without this parameter
   * come from the feed and the search of the app.
   */
  list: withoutLogin((call) => ok('mine' in call.query ? communityPage(call) : feedPage(call))),
  detail: postPage(detailOf),
  post_image: withoutLogin((call) => pictureOf(call, call.store.posts[call.query.post])),
  calls: withoutLogin((call) => ok(callsPage(call))),

  reply: postAction(createReply),
  report: postAction(report),
  react: postAction((call, post) => {
    if (call.body.reaction === 'vote') return { vote_recorded: vote(call, post) }
    return react(call, { post_id: post.id, answer_id: 0 }, post)
  }),
  gift: postAction(sendGift),
  manuscript_seen: postAction(({ store, user }, { id }) => {
    store.seenManuscripts[`${user.id}:${id}`] = true
  }),
  choose: postAction(choose),
  challenge: postAction((call, post) => {
    challenge(post)
    report(call, post)
  }),
  fee_policy: withoutLogin(({ store }) => ok({ help_fee_bps: store.helpFee })),

  discussion_topic: postPage(topicPage),
  discussion_answer: postPage(answerPage),
  answer_image: withoutLogin((call) => pictureOf(call, call.store.postReplies[call.query.answer])),
  discussion_answer_react: postAction((call, post) => {
    const answer = findReply(call, post, call.body.answer_id)
    if (answer) react(call, { post_id: post.id, answer_id: answer.id }, answer)
  }),

  create: async (call) => ok(await createPost(call)),
  discussion_create_answer: async (call) => ok(await createAnswer(call)),
  compose_preview: (call) => ok(previewOf(call)),
  mute_status: (call) =>
    ok({ publish: restrictionOf(call, 'publish'), comment: restrictionOf(call, 'comment') }),

  circle_feed: withoutLogin(({ store, query }) => {
    const page = rankedPage(postsOfKind(store, 'circle'), query, ({ id, answer_id }) => `${id}:${answer_id}`)
    return ok({ ...page, items: page.items.map((post) => feedRow(store, post)) })
  }),
  circle_pins: withoutLogin(({ store }) =>
    ok(store.circlePins.flatMap((id) => (store.posts[id] ? feedRow(store, store.posts[id]) : []))),
  ),
  home_pins: withoutLogin(({ store }) => ok(store.homePins)),

  /** Writing tips, news, and the calls for submissions that are not archived. */
  features: withoutLogin(({ store }) =>
    ok([
      ...rowsOf(store.features),
      ...rowsOf(store.calls).flatMap((row) => (row.archived ? [] : { ...row, feature_kind: 'call' })),
    ]),
  ),
}
