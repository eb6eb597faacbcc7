import { ok, open, pageOf, Refusal, type Endpoint } from '../call.ts'
import { found, rowsOf } from '../rows.ts'

export const userProfile: Endpoint = {
  search_users: open(({ store, query }) => {
    const users = rowsOf(store.users).filter(({ avatar }) => avatar || !Number(query.has_avatar))
    const page = pageOf(
      found(users, query.keyword, (user) => [user.username]),
      query,
    )
    const shown = page.list.map(({ id, username, avatar, bio, followers_count }) => ({
      id,
      username,
      avatar,
      bio,
      followers_count,
    }))
    return ok({ ...page, list: shown })
  }),

  update_bio: ({ user, body }) => {
    const bio = String(body.bio ?? '')
    if (bio.length > 80) throw new Refusal('个性签名最多80字')
    user.bio = bio
    return ok(undefined, '保存成功')
  },
}
