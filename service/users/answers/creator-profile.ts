/*
 * Shows a creator's public profile, articles and shared libraries to visitors without a login.
 * Each request looks the creator up first, so an unknown id gives a 404 and not an empty list.
 */
import { ok, withoutLogin, pageOf, Refusal, type Endpoint, type OpenCall } from '../../core/call.ts'
import { rowsOf } from '../../core/rows.ts'
import { profileOf } from '../profiles.ts'

/** The id of a creator is the id of the user's account. */
function creatorOf({ store, query }: OpenCall) {
  const creator = store.users[query.creator_id]
  if (!creator) throw new Refusal('创作者不存在', 404)
  return creator
}

export const creatorProfile: Endpoint = {
  get_profile: withoutLogin((call) => ok(profileOf(call, creatorOf(call)))),

  get_articles: withoutLogin((call) => {
    const { id } = creatorOf(call)
    const { list, has_more } = pageOf(
      rowsOf(call.store.articles).filter((row) => row.creator_id === id),
      call.query,
    )
    // The full content is taken out of the card and replaced by its first 60 characters without
    // tags. A category keeps only the part before "#", so "a#b" becomes "a".
    const cards = list.map(({ content, category, view_count, ...row }) => ({
      ...row,
      summary: content.replace(/<[^>]*>/g, '').slice(0, 60),
      category: category.split('#')[0],
      heat_score: view_count,
    }))
    return ok({ list: cards, has_more })
  }),

  get_public_library: withoutLogin((call) => {
    const { id } = creatorOf(call)
    const { list, has_more } = pageOf(
      rowsOf(call.store.publicLibraries).filter((row) => row.creator_id === id),
      call.query,
    )
    return ok({ list: list.map((row) => ({ ...row, heat_score: row.use_count })), has_more })
  }),
}
