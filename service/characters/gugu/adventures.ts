import { Refusal, type Call, type Store } from '../../core/call.ts'
import { picture } from '../../core/pictures.ts'
import { addRow, rowsOf } from '../../core/rows.ts'
import { timeText } from '../../core/times.ts'
import { changeCredits } from '../../money/money.ts'
import type { MomentRow } from '../rows.ts'
import { addPoints } from './points.ts'
import type { AdventureRow } from './rows.ts'

/**
 * An adventure (a story that AI writes about a character) has a `log_id` and a `task_id`. They differ by this offset,
 * so that a request with the wrong one fails.
 */
const taskIdOffset = 900_000
export const taskIdOf = ({ id }: AdventureRow) => id + taskIdOffset

export const adventuresOf = (store: Store, character: number) =>
  rowsOf(store.adventures)
    .filter(({ character_id, state }) => character_id === character && state === 'done')
    .sort((one, other) => other.created_at.localeCompare(one.created_at) || other.id - one.id)

export function adventureOf({ store, query, body }: Call) {
  const { log_id, task_id } = { ...query, ...body }
  const adventure = store.adventures[Number(log_id) || Number(task_id) - taskIdOffset]
  if (!adventure) throw new Refusal('奇遇不存在或已过期', 404)
  return adventure
}

/**
 * Starts an adventure and charges the user. A repeated request with the same `client_token` returns the first
 * adventure and costs nothing.
 */
export function beginAdventure(call: Call) {
  const { store, user, body } = call
  const { client_token, play_id, character_id, params } = body
  const existingAdventure = rowsOf(store.adventures).find(
    (row) => row.user_id === user.id && row.client_token === client_token,
  )
  if (existingAdventure) return existingAdventure
  const play = store.plays[play_id]
  const character = store.ocCharacters[character_id]
  if (!play || !character) throw new Refusal('玩法不存在或已下架', 404)
  const cost_words = play.cost_words || 10_000
  if (user.word_count < cost_words) throw new Refusal('字数不足，请购买字包', 402, 402)
  changeCredits(store, user, -cost_words, `咕咕奇遇：${play.name}`)
  const { name } = character
  const keepsake = params?.keepsake || '一枚潮湿的铜钱'
  const label = `${name}${play.name}${client_token}`
  return addRow<AdventureRow>(store.adventures, {
    user_id: user.id,
    character_id: character.id,
    play_id: play.id,
    title: play.name,
    story: `雨下到第三夜，${name}在门外放了${keepsake}。天亮时它不见了，换成半句没写完的“多谢”。`,
    image_url: picture(900, 1600, label, 'landscape'),
    thumb_url: picture(240, 240, label, 'landscape'),
    cost_words,
    client_token,
    polls: store.imageTaskPolls,
    state: 'running',
    gugu_delta: 0,
    is_moment_event: play.has_params,
    moment_published: 0,
    created_at: timeText(),
  })
}

/**
 * Called each time the app asks for the state of an adventure. After a few such requests, the adventure is finished.
 * If it has failed, the credits are returned.
 */
export function pollAdventure(call: Call, adventure: AdventureRow) {
  const { store, user } = call
  if (adventure.state !== 'running' || adventure.polls-- > 0) return
  if (store.imageTaskFailure) {
    adventure.state = 'failed'
    changeCredits(store, user, adventure.cost_words, '咕咕奇遇失败退回')
    return
  }
  adventure.state = 'done'
  adventure.gugu_delta = addPoints(call, adventure.character_id, 'adventure', '咕咕奇遇', 5)
}

/** Publishes the story of an adventure as a moment (a short post by the character), at most once. */
export function publishAsMoment(store: Store, adventure: AdventureRow) {
  if (adventure.moment_published) return
  adventure.moment_published = 1
  const { character_id, story: content, image_url, thumb_url } = adventure
  const created_at = timeText()
  addRow<MomentRow>(store.moments, {
    character_id,
    content,
    image_url,
    thumb_url,
    created_at,
    like_count: 0,
  })
}
