import { ok, withoutLogin, pageOf, Refusal, type Call, type Endpoint, type Store } from '../../core/call.ts'
import { addRow, searchRows, rowsOf, shuffled } from '../../core/rows.ts'
import { timeText } from '../../core/times.ts'
import { libraryOf, orderedLibraries } from '../libraries.ts'
import type { PublicLibraryRow } from '../rows.ts'

export const publicLibrary: Endpoint = {
  get_list: withoutLogin(({ store, query }) => {
    const { keyword, category, sort } = query
    const libraries = searchRows(orderedLibraries(store, sort), keyword, (row) => [
      row.name,
      row.description!,
    ]).filter((row) => !category || category === 'all' || row.category === category)
    const page = pageOf(libraries, query)
    return ok(sort === 'random' ? { ...page, list: shuffled(page.list) } : page)
  }),

  get_detail: withoutLogin((call) => {
    const { store, user } = call
    const library = libraryOf(call, call.query.id)
    const ratings = ratingsOf(store, library)
    const own = ratings.find((rating) => rating.user_id === user?.id)
    return ok({
      ...library,
      creator_library_count: rowsOf(store.publicLibraries).filter(
        (row) => row.creator_id === library.creator_id,
      ).length,
      ratings: ratings.map(({ user_id, ...rating }) => {
        const { username, avatar } = store.users[user_id]
        return { ...rating, username, avatar }
      }),
      similar_libraries: rowsOf(store.publicLibraries).filter((row) => isSameSeries(row, library)),
      is_joined: Boolean(user && joinedIds(call as Call).includes(library.id)),
      has_used: Boolean(user && store.usedLibraries[user.id]?.includes(library.id)),
      user_rated: Boolean(own),
      user_rating: own?.rating ?? 0,
    })
  }),

  get_my_list: (call) => {
    const joined = joinedIds(call).flatMap((id) => call.store.publicLibraries[id] ?? [])
    return ok({ list: joined.map((library) => ({ ...library, library_id: library.id })) })
  },

  join: (call) => {
    const { id } = libraryOf(call, call.body.library_id)
    if (joinedIds(call).includes(id)) throw new Refusal('您已加入该公有库')
    joinedIds(call).push(id)
    return ok(undefined, '加入成功')
  },

  leave: (call) => {
    const { id } = libraryOf(call, call.body.library_id)
    call.store.joinedLibraries[call.user.id] = joinedIds(call).filter((joined) => joined !== id)
    return ok(undefined, '已移出')
  },

  rate: (call) => {
    const { store, user, body } = call
    const library = libraryOf(call, body.library_id)
    const rating = Number(body.rating)
    if (!store.usedLibraries[user.id]?.includes(library.id)) throw new Refusal('使用过该公有库后才能评价')
    if (ratingsOf(store, library).some(({ user_id }) => user_id === user.id))
      throw new Refusal('您已评价过该公有库')
    if (!(rating >= 1 && rating <= 5)) throw new Refusal('请选择评分')
    const { avg_rating, rating_count } = library
    const sum = Number(avg_rating) * rating_count + rating
    addRow(store.libraryRatings, {
      library_id: library.id,
      user_id: user.id,
      rating,
      comment: String(body.comment ?? ''),
      created_at: timeText(),
    })
    library.rating_count++
    library.avg_rating = sum / library.rating_count
    return ok(undefined, '评分成功')
  },
}

const joinedIds = ({ store, user }: Call) => (store.joinedLibraries[user.id] ??= [])

const ratingsOf = ({ libraryRatings }: Store, { id }: PublicLibraryRow) =>
  rowsOf(libraryRatings)
    .filter((rating) => rating.library_id === id)
    .reverse()

/** Libraries with the same name before the dot, such as 宫宴下毒全流程 and 宫宴下毒全流程·贰, belong to the same series. */
const isSameSeries = (row: PublicLibraryRow, { name }: PublicLibraryRow) =>
  row.name.split('·')[0] === name.split('·')[0]
