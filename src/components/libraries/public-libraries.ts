import { BUILT_IN_ORIGIN } from '@/api/origin'
import type { PublicLibrary } from '@/api/records/library'
import { navigateTo } from '@/platform/pages'
import { resolveCoverUrl } from '@/shell/asset-url'
import { libraryTabs } from './library-entries'

/** A category that is none of the four goes by its own name. */
export const libraryCategoryLabel = (category?: string) =>
  libraryTabs.find((tab) => tab.category === category)?.label ?? category ?? ''

/** To one decimal; empty for a library that nobody has rated. */
export const ratingText = ({ avg_rating }: PublicLibrary) =>
  Number(avg_rating) > 0 ? Number(avg_rating).toFixed(1) : ''

export const resolveLibraryAsset = (path: unknown) => resolveCoverUrl(path, BUILT_IN_ORIGIN)

export const openLibrary = ({ id }: Pick<PublicLibrary, 'id'>) =>
  void navigateTo('/pages/library-detail/library-detail', { id })
