import { ok, open, Refusal, type Endpoint, type Store } from '../../core/call.ts'
import { fileAt } from '../../core/files.ts'
import { rowsOf } from '../../core/rows.ts'
import { callsPage } from '../calls.ts'
import { detailOf } from '../details.ts'
import { communityPage, feedPage, rankedPage } from '../lists.ts'
import { feedRow, postOf, postsOfKind } from '../posts.ts'
import type { Pictures } from '../rows.ts'

function pictureOf(store: Store, owner: { pictures: Pictures } | undefined, index: string) {
  const file = fileAt(store, owner?.pictures.paths[Number(index)] ?? '')
  if (!file) throw new Refusal('图片不存在', 404, 404)
  return file
}

export const writingCommunity: Endpoint = {
  /** Only the community itself names whose deeds it asks for, if with an empty text. */
  list: open((call) => ok('mine' in call.query ? communityPage(call) : feedPage(call))),
  detail: open((call) => ok(detailOf(call, postOf(call, call.query.id)))),
  post_image: open(({ store, query }) => pictureOf(store, store.posts[query.post], query.index)),
  answer_image: open(({ store, query }) => pictureOf(store, store.postReplies[query.answer], query.index)),
  calls: open((call) => ok(callsPage(call))),

  circle_feed: open(({ store, query }) => {
    const page = rankedPage(postsOfKind(store, 'circle'), query, ({ id, answer_id }) => `${id}:${answer_id}`)
    return ok({ ...page, items: page.items.map((post) => feedRow(store, post)) })
  }),
  circle_pins: open(({ store }) =>
    ok(store.circlePins.flatMap((id) => (store.posts[id] ? feedRow(store, store.posts[id]) : []))),
  ),
  home_pins: open(({ store }) => ok(store.homePins)),

  /** Tips and news, and the calls that the service has not put away yet. */
  features: open(({ store }) =>
    ok([
      ...rowsOf(store.features),
      ...rowsOf(store.calls).flatMap((row) => (row.archived ? [] : { ...row, feature_kind: 'call' })),
    ]),
  ),
}
