import { Refusal, type OpenCall, type Store } from '../core/call.ts'
import { rowsOf } from '../core/rows.ts'
import type { PublicLibraryRow } from './rows.ts'

type Value = (library: PublicLibraryRow) => number

const sortValues: Record<string, Value> = {
  hot: ({ use_count }) => Number(use_count),
  rating: ({ avg_rating }) => Number(avg_rating),
  new: ({ id }) => id,
  // The service does not store how fast a library becomes popular, so `rising` sorts the libraries in an arbitrary
  // order.
  rising: ({ id }) => (id * 17) % 48,
}

/**
 * Returns the public libraries, sorted by `order` with the highest value first. Without a known `order` they are
 * sorted by id.
 */
export function orderedLibraries({ publicLibraries }: Store, order: string) {
  const valueOf = sortValues[order]
  const libraries = rowsOf(publicLibraries)
  return valueOf ? libraries.sort((one, other) => valueOf(other) - valueOf(one)) : libraries
}

export function libraryOf({ store }: OpenCall, id: unknown) {
  const library = store.publicLibraries[String(id)]
  if (!library) throw new Refusal('公有库不存在', 404)
  return library
}
