import { shallowRef } from 'vue'
import { api } from '@/api'
import { BUILT_IN_ORIGIN } from '@/api/origin'
import type { Banner } from '@/api/records/article'
import { parseList, listOrEmpty, numberOrZero } from '@/api/replies'
import { useNewestRequest } from '@/composables/useNewestRequest'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'
import { resolveCoverUrl } from '@/shell/asset-url'
import { CACHE_TTL, isRecent } from '@/shell/page-cache'

const cacheKey = 'home_banners_cache'
const timeKey = 'home_cache_timestamp'
/** Undefined unless they have come in the last minutes, and are still there. */
const findFresh = () =>
  isRecent(numberOrZero(getStorage(timeKey)), CACHE_TTL.MEDIUM)
    ? parseList<Banner>(getStorage(cacheKey))
    : undefined

function keep(banners: Banner[]) {
  try {
    setStorage(cacheKey, banners)
    setStorage(timeKey, Date.now())
  } catch {
    // Without room they are fetched again.
  }
}

/** Fetched every few minutes at most, unless the reader asks for it or somebody has signed in. */
export function useBanners() {
  const banners = shallowRef<Banner[]>(findFresh() ?? [])
  const newest = useNewestRequest()

  async function fetch() {
    const reply = await newest(api.getBanners().catch(() => ({ data: [] })))
    if (!reply) return
    banners.value = listOrEmpty<Banner>(reply.data).map((banner) => ({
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
    refresh: async () => void (findFresh() || (await reload())),
    startAnew() {
      removeStorage(cacheKey)
      removeStorage(timeKey)
      banners.value = []
      return fetch()
    },
  }
}
