import { shallowRef } from 'vue'
import { api } from '@/api'
import { BUILT_IN_ORIGIN } from '@/api/origin'
import type { Banner } from '@/api/records/article'
import { findList, listIn, numberIn } from '@/api/replies'
import { useNewest } from '@/composables/useNewest'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'
import { resolveCoverUrl } from '@/shell/asset-url'
import { CACHE_TTL } from '@/shell/page-cache'

const cacheKey = 'home_banners_cache'
const timeKey = 'home_cache_timestamp'
const isFresh = () => Date.now() - numberIn(getStorage(timeKey)) < CACHE_TTL.MEDIUM

function keep(banners: Banner[]) {
  try {
    setStorage(timeKey, Date.now())
    setStorage(cacheKey, banners)
  } catch {
    // Without room they are fetched again.
  }
}

/** Fetched every few minutes at most, unless the reader asks for it or somebody has signed in. */
export function useBanners() {
  const banners = shallowRef<Banner[]>(isFresh() ? (findList(getStorage(cacheKey)) ?? []) : [])
  const newest = useNewest()

  async function fetch() {
    const reply = await newest(api.getBanners().catch(() => ({ data: [] })))
    if (!reply) return
    banners.value = listIn<Banner>(reply.data).map((banner) => ({
      ...banner,
      image: resolveCoverUrl(banner.image, BUILT_IN_ORIGIN),
    }))
  }

  async function reload() {
    await fetch()
    keep(banners.value)
  }

  return {
    banners,
    reload,
    refresh: async () => void (isFresh() || (await reload())),
    startAnew() {
      removeStorage(cacheKey)
      removeStorage(timeKey)
      banners.value = []
      return fetch()
    },
  }
}
