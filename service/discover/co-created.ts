/*
 * Decides which characters, worlds and stories count as shared, and searches them by type. The
 * `shared…` functions hold the rule for each table, and `kinds` adds the searched columns and the
 * choices for filters. `coCreated` picks a kind, then searches, filters, sorts and finally adds
 * the owner's name and avatar.
 */
import type { Store } from '../core/call.ts'
import { searchRows, rowsOf } from '../core/rows.ts'
import { characterTraits, hasTrait, storyCategories, worldTraits } from './traits.ts'

interface SharedRow {
  id: number
  user_id: number
  like_count: number
  heat_score?: number
  heat?: number
}

export const sharedCharacters = (store: Store) =>
  rowsOf(store.ocCharacters).filter(({ publish_type }) => publish_type === 'co_create')
export const sharedWorlds = (store: Store) =>
  rowsOf(store.worlds).filter(({ visibility }) => visibility === 'public')
export const sharedStories = (store: Store) =>
  rowsOf(store.worldStories).filter(({ privacy_status }) => privacy_status)

/** The shared content that users can search, with the filters for each type. Stories have the type `comic`. */
const kinds = {
  character: {
    rows: (store: Store, keyword: string) =>
      searchRows(sharedCharacters(store), keyword, (row) => [row.name, row.biography]),
    choices: characterTraits,
  },
  world: {
    // Copies each row to offer `type_name` as `map_style` as well, so the stored world stays
    // unchanged.
    rows: (store: Store, keyword: string) =>
      searchRows(sharedWorlds(store), keyword, (row) => [row.name, row.description]).map((row) => ({
        ...row,
        map_style: row.type_name,
      })),
    choices: worldTraits,
  },
  comic: {
    // The world's name is left undefined when the world no longer exists.
    rows: (store: Store, keyword: string) =>
      searchRows(sharedStories(store), keyword, (row) => [row.title, row.description]).map((row) => ({
        ...row,
        world_name: store.worlds[row.worldview_id]?.name,
      })),
    choices: storyCategories,
  },
}

/**
 * A `heat_score` of 0 is used as it is. Only a missing one falls back to `heat`.
 */
const heatOf = ({ heat_score, heat }: SharedRow) => heat_score ?? heat ?? 0
/**
 * Rows are sorted by falling value. For `rising`, id 40 with heat 20 gives 2 and comes before id
 * 10 with heat 100, which gives 0.1. A heat of 0 gives infinity and comes first.
 */
const sortValues: Record<string, (row: SharedRow) => number> = {
  hot: heatOf,
  newest: ({ id }) => id,
  most_liked: ({ like_count }) => like_count,
  /**
   * Divides the id by the popularity (`heat`). New content has the highest ids, so new content that is not popular
   * yet comes first.
   */
  rising: (row) => row.id / heatOf(row),
  // Scatters the rows in a fixed order that follows from the id, not from a count: id 3 gives 93 %
  // 47 = 46 and comes before id 2 with 15.
  most_co_create: ({ id }) => (id * 31) % 47,
  most_participants: ({ id }) => (id * 29) % 43,
}

export function coCreated(store: Store, { type, keyword, filters, sort }: Record<string, string>) {
  // Accepts only the object's own keys, so a missing type or an inherited name such as `toString`
  // leads to an empty list.
  const kind = Object.hasOwn(kinds, type) ? kinds[type as keyof typeof kinds] : undefined
  if (!kind) return []
  // `filters` is a JSON object as text. Without it nothing is chosen, and `every` lets all rows
  // pass.
  const chosen = Object.entries<string>(JSON.parse(filters || '{}'))
  const valueOf = sortValues[sort] ?? sortValues.hot
  return kind
    .rows(store, keyword)
    .filter((row) => chosen.every(([key, value]) => hasTrait(row, key, value, kind.choices)))
    .sort((one, other) => valueOf(other) - valueOf(one))
    .map((row) => {
      const { username, avatar } = store.users[row.user_id]
      return { ...row, creator_name: username, creator_avatar: avatar }
    })
}
