import { ok, pageOf, type Call, type Endpoint } from '../../core/call.ts'
import { picture } from '../../core/pictures.ts'
import { memoriesOf } from '../memories.ts'

/** The adventures of a character that left a picture, the latest first. */
const pictured = ({ store, query }: Call) =>
  memoriesOf(store, Number(query.character_id), 'adventure').filter(({ cover }) => cover)

export const guguPlay: Endpoint = {
  // The portrait that stands for the character is one of them.
  album_list: (call) => {
    const { id, portrait_url, portrait_thumb_url } = call.store.ocCharacters[call.query.character_id]
    const current = { id: id * 1000, url: portrait_url, portrait_thumb_url, is_display: 1 }
    const others = pictured(call)
      .slice(0, 24)
      .map(({ id, title, created_at }) => ({
        id,
        url: picture(900, 1600, `立绘${id}`, 'landscape'),
        thumb_url: picture(240, 320, `立绘${id}`, 'landscape'),
        play_name: title,
        is_display: 0,
        created_at,
      }))
    return ok(pageOf([current, ...others], call.query))
  },

  collection_list: (call) => {
    const rows = pictured(call).map(({ id, title, cover, created_at }) => ({
      id,
      image_url: picture(900, 1600, `奇遇${id}`, 'landscape'),
      thumb_url: cover,
      play_name: title,
      created_at,
    }))
    return ok(pageOf(rows, call.query))
  },
}
