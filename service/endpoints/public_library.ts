import { ok, open, pageOf, Refusal, type Call, type Endpoint, type OpenCall } from '../call.ts'
import { found, rowsOf, shuffled } from '../rows.ts'

export const publicLibrary: Endpoint = {
  get_list: open(({ store, query }) => {
    const { keyword, category, sort } = query
    const libraries = found(rowsOf(store.publicLibraries), keyword, (row) => [
      row.name,
      row.description!,
    ]).filter((row) => !category || category === 'all' || row.category === category)
    return ok(pageOf(sort === 'random' ? shuffled(libraries) : libraries, query))
  }),

  get_detail: open((call) => {
    const library = libraryOf(call, call.query.id)
    const joined = call.user ? joinedBy(call as Call) : []
    return ok({ ...library, is_joined: joined.includes(library.id) })
  }),

  get_my_list: (call) => {
    const joined = joinedBy(call).flatMap((id) => call.store.publicLibraries[id] ?? [])
    return ok({ list: joined.map((library) => ({ ...library, library_id: library.id })) })
  },

  join: (call) => {
    const { id } = libraryOf(call, call.body.library_id)
    if (joinedBy(call).includes(id)) throw new Refusal('您已加入该公有库')
    joinedBy(call).push(id)
    return ok(undefined, '加入成功')
  },

  leave: (call) => {
    const { id } = libraryOf(call, call.body.library_id)
    call.store.joinedLibraries[call.user.id] = joinedBy(call).filter((joined) => joined !== id)
    return ok(undefined, '已移出')
  },
}

const joinedBy = ({ store, user }: Call) => (store.joinedLibraries[user.id] ??= [])

function libraryOf({ store }: OpenCall, id: unknown) {
  const library = store.publicLibraries[String(id)]
  if (!library) throw new Refusal('公有库不存在', 404)
  return library
}
