import { commentsOn } from '../../comments/comments.ts'
import { ok, withoutLogin, pageOf, Refusal, type Endpoint, type OpenCall } from '../../core/call.ts'
import { rowsOf } from '../../core/rows.ts'
import { timeText } from '../../core/times.ts'
import { reactionsTo, toggle } from '../../worlds/answers/marks.ts'
import { awardPoints, guguLogsOf, pointsOf } from '../gugu/points.ts'
import { ownCharacter } from '../portraits.ts'
import type { OcCharacterRow } from '../rows.ts'
import { categoriesOf, storiesOf } from '../stories.ts'

function characterOf({ store, user }: OpenCall, id: unknown) {
  const character = store.ocCharacters[String(id)]
  const isHidden = character?.publish_type === 'private' && character.user_id !== user?.id
  if (!character || isHidden) throw new Refusal('角色不存在或已被删除', 404)
  return character
}

const marksOn = ({ store }: OpenCall) => ({ liked: store.likedCharacters, kept: store.keptCharacters })

/**
 * Returns how often a character was liked and added to the favorites, whether the reader has done so, and how popular
 * the character is.
 */
const reactions = (call: OpenCall, character: OcCharacterRow) => ({
  ...reactionsTo(call, marksOn(call), character),
  heat: character.heat_score,
})

const sharesOf = ({ store }: OpenCall, { id }: OcCharacterRow) =>
  Object.keys(store.characterShares).filter((key) => key.startsWith(`${id}:`)).length

/** Actions of `character_creator.php` that the page of a character uses. */
export const characterPage: Endpoint = {
  get_character_detail: withoutLogin((call) => {
    const { store, user, query } = call
    const character = characterOf(call, query.character_id)
    const { is_liked, is_favorite, ...counts } = reactions(call, character)
    const { id, username, avatar } = store.users[character.user_id]
    return ok({
      character: {
        ...character,
        ...counts,
        comment_count: commentsOn(call, `character:${character.id}`).length,
        share_count: sharesOf(call, character),
        stats: { liking: Math.min(100, pointsOf(call, character.id).total) },
      },
      creator: { id, username, avatar },
      is_owner: id === user?.id,
      is_liked,
      is_favorite,
      gugu: pointsOf(call, character.id),
    })
  }),

  get_character_gugu: (call) => ok(pointsOf(call, Number(call.query.character_id))),
  get_gugu_logs: (call) => ok(pageOf(guguLogsOf(call, Number(call.query.character_id)), call.query)),

  toggle_character_like: (call) => {
    const character = characterOf(call, call.body.character_id)
    character.heat_score += toggle(call, marksOn(call).liked, character) ? 5 : -5
    return ok({ ...reactions(call, character), gugu: awardPoints(call, character.id, 'like') })
  },
  toggle_character_favorite: (call) => {
    const character = characterOf(call, call.body.character_id)
    character.heat_score += toggle(call, marksOn(call).kept, character) ? 8 : -8
    return ok({ ...reactions(call, character), gugu: awardPoints(call, character.id, 'favorite') })
  },
  // If a user shares a character several times on one day, only the first share counts.
  record_character_share: (call) => {
    const { store, user, body } = call
    const character = characterOf(call, body.character_id)
    const key = `${character.id}:${user.id}:${timeText().slice(0, 10)}`
    const counted = !store.characterShares[key]
    store.characterShares[key] = true
    if (counted) character.heat_score += 10
    const gugu = awardPoints(call, character.id, 'share')
    return ok({ counted, share_count: sharesOf(call, character), heat: character.heat_score, gugu })
  },

  switch_publish_type: (call) => {
    ownCharacter(call, call.body.character_id).publish_type = call.body.publish_type
    return ok()
  },
  delete_character: (call) => {
    const { store, body } = call
    const character = ownCharacter(call, body.character_id)
    // Stories of other users may contain the character, so it is hidden instead of deleted.
    Object.assign(character, { user_id: 0, publish_type: 'private' })
    for (const { id, character_id } of rowsOf(store.moments))
      if (character_id === character.id) delete store.moments[id]
    return ok(undefined, '删除成功')
  },

  get_character_stories: withoutLogin((call) => {
    const { primary_category, secondary_category } = call.query
    const all = storiesOf(call, characterOf(call, call.query.character_id))
    const matchingStories = all.filter(
      (story) =>
        (!primary_category || story.primary_category === primary_category) &&
        (!secondary_category || story.secondary_category === secondary_category),
    )
    return ok({ ...pageOf(matchingStories, call.query), categories: categoriesOf(all) })
  }),
}
