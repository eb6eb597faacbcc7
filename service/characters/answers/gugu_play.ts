import { ok, withoutLogin, pageOf, Refusal, type Endpoint, type OpenCall } from '../../core/call.ts'
import { rowsOf } from '../../core/rows.ts'
import { findWord } from '../../worlds/answers/drafts.ts'
import {
  adventureOf,
  adventuresOf,
  beginAdventure,
  pollAdventure,
  taskIdOf,
  publishAsMoment,
} from '../gugu/adventures.ts'
import { playsFor } from '../gugu/plays.ts'
import { pointsOf } from '../gugu/points.ts'
import { portraitsOf } from '../portraits.ts'

const adventuresWithImage = ({ store, query }: OpenCall) =>
  adventuresOf(store, Number(query.character_id)).filter(({ image_url }) => image_url)

const statusCodes = { running: 1, done: 2, failed: 3 }

export const guguPlay: Endpoint = {
  list: (call) => {
    const { plays, ...rest } = playsFor(call)
    const { list, pagination } = pageOf(plays, call.query)
    return ok({ plays: list, pagination, ...rest })
  },

  moderate_params: ({ store, body }) => {
    const refusedWord = findWord(Object.values(body.params ?? {}).join('\n'), Object.keys(store.refusedWords))
    return ok(
      refusedWord
        ? { passed: false, reason: `「${refusedWord}」不适合出现在奇遇里，请修改后重试` }
        : { passed: true },
    )
  },

  submit_image: (call) => {
    const adventure = beginAdventure(call)
    return ok({ task_id: taskIdOf(adventure), log_id: adventure.id })
  },

  task_status: (call) => {
    const adventure = adventureOf(call)
    pollAdventure(call, adventure)
    const status = statusCodes[adventure.state]
    if (status !== 2) return ok({ status })
    return ok({
      status,
      log_id: adventure.id,
      result_image_url: adventure.image_url,
      story_status: 2,
      gugu: pointsOf(call, adventure.character_id),
    })
  },

  results: (call) => {
    const { play_id } = call.query
    // An adventure (a story that AI writes) finishes after a few status requests, which the app sends only while the
    // adventure's page is open. So loading this list also counts as a status request for each adventure. Otherwise an
    // adventure whose page was closed would never finish.
    for (const row of rowsOf(call.store.adventures))
      if (row.user_id === call.user.id) pollAdventure(call, row)
    const rows = adventuresWithImage(call).filter((row) => row.play_id === Number(play_id))
    const list = rows.map((row) => ({
      id: row.id,
      task_id: taskIdOf(row),
      result_image_url: row.image_url,
      result_thumb_url: row.thumb_url,
      play_name: row.title,
      cost_words: row.cost_words,
    }))
    return ok(pageOf(list, call.query))
  },

  get_story: (call) => {
    const { id, story, gugu_delta, is_moment_event, moment_published, state } = adventureOf(call)
    if (state !== 'done') throw new Refusal('奇遇还没有结束')
    return ok({
      story: { log_id: id, story_content: story, gugu_delta, is_capped: !gugu_delta },
      is_moment_event,
      moment_published,
    })
  },
  view_story: () => ok(),

  publish_moment: (call) => {
    publishAsMoment(call.store, adventureOf(call))
    return ok()
  },

  album_list: (call) => ok(pageOf(portraitsOf(call.store, Number(call.query.character_id)), call.query)),

  collection_list: withoutLogin((call) => {
    const rows = adventuresWithImage(call).map(({ id, title, image_url, thumb_url, created_at }) => ({
      id,
      image_url,
      thumb_url,
      play_name: title,
      created_at,
    }))
    return ok(pageOf(rows, call.query))
  }),
}
