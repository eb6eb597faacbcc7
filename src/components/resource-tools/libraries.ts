import { BUILT_IN_ORIGIN } from '@/api/origin'
import type { PublicLibrary } from '@/api/records/library'
import { navigateTo } from '@/platform/pages'
import { resolveCoverUrl } from '@/shell/asset-url'

export const libraryCategories = {
  bridge: { name: '桥段配置', badge: '必用', icon: 'fa-masks-theater' },
  style: { name: '写作风格', badge: '上新', icon: 'fa-wand-magic-sparkles' },
  meme: { name: '热梗奇思', badge: '火爆', icon: 'fa-fire' },
  vocabulary: { name: '特色词汇', badge: '点睛', icon: 'fa-file-lines' },
}

export const libraryCategoryLabel = (category: string) =>
  Object.hasOwn(libraryCategories, category)
    ? libraryCategories[category as keyof typeof libraryCategories].name
    : category

/** To one decimal; empty for a library that nobody has rated. */
export const ratingText = ({ avg_rating }: PublicLibrary) =>
  Number(avg_rating) > 0 ? Number(avg_rating).toFixed(1) : ''

export const resolveLibraryAsset = (path: unknown) => resolveCoverUrl(path, BUILT_IN_ORIGIN)

export const openLibrary = ({ id }: Pick<PublicLibrary, 'id'>) =>
  void navigateTo('/pages/library-detail/library-detail', { id })
