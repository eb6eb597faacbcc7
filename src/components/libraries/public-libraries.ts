import { LIVE_SERVICE_ORIGIN } from '@/api/origin'
import type { PublicLibrary } from '@/api/records/library'
import { navigateTo } from '@/platform/pages'
import { servicePictureUrl } from '@/shell/asset-url'
import { libraryTabs } from './library-entries'

/** Returns the Chinese name of a category. Unknown categories are shown as the service sends them. */
export const libraryCategoryLabel = (category?: string) =>
  libraryTabs.find((tab) => tab.category === category)?.label ?? category ?? ''

/** The average rating with one decimal. Empty if nobody has rated the library. */
export const ratingText = ({ avg_rating }: PublicLibrary) =>
  Number(avg_rating) > 0 ? Number(avg_rating).toFixed(1) : ''

export const resolveLibraryAsset = (path: unknown) => servicePictureUrl(path, LIVE_SERVICE_ORIGIN)

export const openLibrary = ({ id }: Pick<PublicLibrary, 'id'>) =>
  void navigateTo('/pages/library-detail/library-detail', { id })
