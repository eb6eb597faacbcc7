import { inject, provide, shallowRef, type InjectionKey, type ShallowRef } from 'vue'
import { api } from '@/api'
import { hasRequestedData } from '@/api/outcomes'
import type { DiscoverBanner } from '@/api/records/discover-feed'
import { listOrEmpty } from '@/api/replies'
import { navigateTo } from '@/platform/pages'
import { openLink } from '@/shell/link-router'

/** The banners, or undefined while they are loading. */
type Banners = ShallowRef<DiscoverBanner[] | undefined>
const bannersKey: InjectionKey<Banners> = Symbol('banners')
export const useBanners = (): Banners => inject(bannersKey, shallowRef([]))

/**
 * Keeps the banners for the components that call `useBanners`, and returns the function that loads them. Called by
 * the discover page, so that the banners are still there when the user comes back to the tab.
 */
export function provideBanners() {
  const banners: Banners = shallowRef([])
  provide(bannersKey, banners)
  return async () => {
    banners.value = undefined
    const reply = await api.getDiscoverHomeData().catch(() => null)
    banners.value = hasRequestedData(reply) ? listOrEmpty(reply?.data?.banners ?? reply?.banners) : []
  }
}

const pageNames: Record<string, string> = {
  world: 'world-detail',
  character: 'character-detail',
  story: 'story-detail',
  article: 'article-detail',
  public_library: 'public-library',
}

export function openBanner({ target_type = '', target_id, target_url }: DiscoverBanner) {
  if (target_type === 'url') return void openLink(target_url)
  const page = Object.hasOwn(pageNames, target_type) && pageNames[target_type]
  const id = target_type === 'public_library' ? null : target_id
  if (page) navigateTo(`/pages/${page}/${page}`, { id }).catch(() => {})
}
