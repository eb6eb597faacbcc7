/*
 * Serves one feed that mixes six kinds of content. Each reader in `sources` maps its rows to the
 * same card fields, then `mixedFeed` rotates the lists by the session number, takes one row from
 * each in turn and puts the pin in front. `get_feed` cuts the page and returns the session id. The
 * app has to send that id with later pages, because it determines the order they are cut from.
 */
import { ok, withoutLogin, pageOf, type Endpoint, type OpenCall, type Store } from '../../core/call.ts'
import { rowsOf } from '../../core/rows.ts'
import { coCreated } from '../co-created.ts'

/**
 * The user must exist, otherwise the destructuring throws.
 */
const authorOf = (store: Store, id: number) => {
  const { username, avatar } = store.users[id]
  return { id, name: username, avatar }
}

/**
 * Returns a reader for one type of co-created content. The last three parameters are column names,
 * since a character has its title in `name` and a comic in `title`. No sort is passed, so the rows
 * arrive by falling heat.
 */
const shared =
  (type: string, cover: string, title: string, summary: string) =>
  (store: Store): object[] =>
    coCreated(store, { type }).map((row: Record<string, any>) => ({
      content_type: type,
      content_id: row.id,
      cover: row[cover],
      title: row[title],
      summary: row[summary],
      author: authorOf(store, row.user_id),
      stats: { heat: row.heat_score ?? row.heat, likes: row.like_count },
    }))

/** Everything that can be recommended, one list for each kind of content. */
const sources = [
  shared('world', 'map_image_cover', 'name', 'description'),
  shared('character', 'portrait_thumb_url', 'name', 'biography'),
  (store: Store) =>
    rowsOf(store.articles).map((row) => ({
      content_type: 'article',
      content_id: row.id,
      cover: row.cover_image,
      title: row.title,
      summary: '',
      author: { id: row.creator_id, name: row.creator_name, avatar: row.creator_avatar },
      stats: { likes: row.like_count },
    })),
  shared('comic', 'cover_image', 'title', 'description'),
  (store: Store) =>
    rowsOf(store.moments).map((row) => {
      // A moment names only its character, so the author is found through the character's owner.
      // Both must exist in the store.
      const { id, name, portrait_thumb_url: avatar } = store.ocCharacters[row.character_id]
      return {
        content_type: 'moment',
        content_id: row.id,
        cover: row.image_url,
        title: '',
        summary: row.content,
        character_id: id,
        character: { id, name, avatar },
        author: authorOf(store, store.ocCharacters[row.character_id].user_id),
        stats: { likes: row.like_count },
      }
    }),
  (store: Store) =>
    rowsOf(store.publicLibraries).map((row) => ({
      content_type: 'public_library',
      content_id: row.id,
      cover: '',
      title: row.name,
      summary: row.description,
      author: { id: row.creator_id, name: row.creator_name },
      stats: { likes: row.use_count },
    })),
]

/**
 * Not part of `sources`, so it is neither rotated nor mixed and stays the first card in every
 * session.
 */
const pin = {
  content_type: 'recommend_pin',
  content_id: 1,
  cover: '',
  title: '渡口征文：写一盏不肯熄灭的灯',
  summary: '三千到八千字，写一个人和他守着的灯。',
  author: { id: 0, name: 'Quillmere 编辑部' },
  stats: {},
  link_url: '/article/24',
  target_type: 'article',
}

/**
 * Mixes the lists, so that neighbouring rows are of different kinds. Each session starts at another point of the
 * lists.
 */
function mixedFeed({ store }: OpenCall, session: string) {
  // Session `s3` gives 15, so a list of 12 rows starts at 15 % 12 = 3 and a list of 20 at 15. An
  // id without digits counts as 0.
  const start = Number(session.replace(/\D/g, '')) * 5
  const lists = sources.map((read) => {
    const rows = read(store)
    // The rows before the starting point move to the end, so none is lost. An empty list stays
    // empty, because `slice` treats the `NaN` from the remainder as 0.
    return [...rows.slice(start % rows.length), ...rows.slice(0, start % rows.length)]
  })
  const maxLength = Math.max(...lists.map(({ length }) => length))
  // Takes the first row of each list, then the second, and so on. A list that has run out adds an
  // empty array, which `flatMap` drops, so the end of the feed comes from the longer lists alone.
  const rows = Array.from({ length: maxLength }, (_, index) => lists.flatMap((list) => list[index] ?? []))
  return [pin, ...rows.flat()]
}

export const recommendation: Endpoint = {
  get_feed: withoutLogin((call) => {
    const { query, store } = call
    // A request without a session takes the next number, so its feed starts five rows further on
    // than the previous new session.
    const session_id = query.session_id || `s${store.recommendTurn++}`
    return ok({ ...pageOf(mixedFeed(call, session_id), query), session_id })
  }),

  record_interaction: withoutLogin(() => ok()),
}
