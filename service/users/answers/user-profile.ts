import { feedRow, postsOfKind } from '../../community/posts.ts'
import { ok, withoutLogin, pageOf, Refusal, type Endpoint, type OpenCall } from '../../core/call.ts'
import { searchRows, rowsOf } from '../../core/rows.ts'
import { sharedStories } from '../../discover/co-created.ts'
import { profileOf } from '../profiles.ts'
import type { UserRow } from '../rows.ts'

function userOf({ store }: OpenCall, id: unknown) {
  const user = store.users[String(id)]
  if (!user) throw new Refusal('用户不存在', 404)
  return user
}

const listedUser = ({ id, username, avatar, bio, followers_count }: UserRow) => ({
  id,
  username,
  avatar,
  bio,
  followers_count,
})

/** Lists the followers of a user (`follower`), or the users that this user follows (`followed`), the latest first. */
const followList = (end: 'follower' | 'followed') =>
  withoutLogin((call) => {
    const { store, query } = call
    const { id } = userOf(call, query.user_id)
    const people = Object.keys(store.follows).flatMap((key) => {
      const [follower, followed] = key.split(':')
      const [own, other] = end === 'follower' ? [followed, follower] : [follower, followed]
      return own === String(id) ? store.users[other] : []
    })
    const { list, has_more } = pageOf(people.reverse(), query)
    return ok({ list: list.map(listedUser), has_more })
  })

/** Creates an action that lists what a user has published, such as characters or worlds. */
const sharedItemsAction = (rows: (call: OpenCall, user: UserRow) => object[]) =>
  withoutLogin((call) => {
    const { list, has_more } = pageOf(rows(call, userOf(call, call.query.user_id)), call.query)
    return ok({ list, has_more })
  })

export const userProfile: Endpoint = {
  get_profile: withoutLogin((call) => ok(profileOf(call, userOf(call, call.query.user_id)))),

  get_user_characters: sharedItemsAction(({ store }, { id }) =>
    rowsOf(store.ocCharacters).filter((row) => row.user_id === id && row.publish_type === 'co_create'),
  ),
  get_user_worlds: sharedItemsAction(({ store }, { id }) =>
    rowsOf(store.worlds).filter((row) => row.user_id === id && row.visibility === 'public'),
  ),
  get_user_stories: sharedItemsAction(({ store }, { id }) =>
    sharedStories(store)
      .filter((row) => row.user_id === id)
      .map(({ heat, ...row }) => ({ ...row, heat_score: heat })),
  ),
  get_user_community_posts: sharedItemsAction(({ store }, { id }) =>
    postsOfKind(store, 'circle')
      .map((post) => feedRow(store, post))
      .filter((row) => row.author_id === id)
      .map(({ answer_id, image_url, ...row }) => ({ ...row, reply_id: answer_id, cover_url: image_url })),
  ),

  get_followers: followList('follower'),
  get_following: followList('followed'),

  follow_user: (call) => {
    const { store, user, body } = call
    const target = userOf(call, body.target_user_id)
    if (target === user) throw new Refusal('不能关注自己')
    const key = `${user.id}:${target.id}`
    const isFollowing = !store.follows[key]
    if (isFollowing) store.follows[key] = true
    else delete store.follows[key]
    const change = isFollowing ? 1 : -1
    target.followers_count = (target.followers_count ?? 0) + change
    user.following_count = (user.following_count ?? 0) + change
    return ok({ is_following: isFollowing, followers_count: target.followers_count })
  },

  report_user: withoutLogin((call) => {
    userOf(call, call.body.target_user_id)
    return ok(undefined, '举报成功，我们会尽快处理')
  }),

  search_users: withoutLogin(({ store, query }) => {
    const users = rowsOf(store.users).filter(({ avatar }) => avatar || !Number(query.has_avatar))
    const page = pageOf(
      searchRows(users, query.keyword, (user) => [user.username]),
      query,
    )
    return ok({ ...page, list: page.list.map(listedUser) })
  }),

  update_bio: ({ user, body }) => {
    const bio = String(body.bio ?? '')
    if (bio.length > 80) throw new Refusal('个性签名最多80字')
    user.bio = bio
    return ok(undefined, '保存成功')
  },
}
