import { Refusal, type OpenCall, type Store } from '../core/call.ts'
import { rowsOf } from '../core/rows.ts'
import type { PublicLibraryRow } from './rows.ts'

type Value = (library: PublicLibraryRow) => number

const orders: Record<string, Value> = {
  hot: ({ use_count }) => Number(use_count),
  rating: ({ avg_rating }) => Number(avg_rating),
  new: ({ id }) => id,
  // What few have found so far.
  rising: ({ id }) => (id * 17) % 48,
}

/** Public libraries, the best first in the given order; without one as they were made. */
export function orderedLibraries({ publicLibraries }: Store, order: string) {
  const valueOf = orders[order]
  const libraries = rowsOf(publicLibraries)
  return valueOf ? libraries.sort((one, other) => valueOf(other) - valueOf(one)) : libraries
}

export function libraryOf({ store }: OpenCall, id: unknown) {
  const library = store.publicLibraries[String(id)]
  if (!library) throw new Refusal('公有库不存在', 404)
  return library
}
