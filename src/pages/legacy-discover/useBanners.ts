import { shallowRef } from 'vue'
import { api } from '@/api'
import { LIVE_SERVICE_ORIGIN } from '@/api/origin'
import type { Banner } from '@/api/records/article'
import { parseList, listOrEmpty, numberOrZero } from '@/api/replies'
import { useNewestRequest } from '@/composables/useNewestRequest'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'
import { servicePictureUrl } from '@/shell/asset-url'
import { CACHE_TTL, isRecent } from '@/shell/page-cache'

const cacheKey = 'home_banners_cache'
const timeKey = 'home_cache_timestamp'
/** Returns the cached banners, or undefined if they are missing or older than a few minutes. */
const readCache = () =>
  isRecent(numberOrZero(getStorage(timeKey)), CACHE_TTL.MEDIUM)
    ? parseList<Banner>(getStorage(cacheKey))
    : undefined

function cacheBanners(banners: Banner[]) {
  try {
    setStorage(cacheKey, banners)
    setStorage(timeKey, Date.now())
  } catch {
    // If the device is full, the banners are loaded again next time.
  }
}

/**
 * The banners of the discover tab. They are loaded every few minutes at most, unless the user refreshes the page or
 * signs in.
 */
export function useBanners() {
  /** Undefined until the first banners have arrived. */
  const banners = shallowRef(readCache())
  const ifNewest = useNewestRequest()

  async function fetchBanners() {
    const reply = await ifNewest(api.getBanners().catch(() => ({ data: [] })))
    if (!reply) return
    banners.value = listOrEmpty<Banner>(reply.data).map((banner) => ({
      ...banner,
      image: servicePictureUrl(banner.image, LIVE_SERVICE_ORIGIN),
    }))
  }

  async function reload() {
    await fetchBanners()
    cacheBanners(banners.value ?? [])
  }

  return {
    banners,
    reload,
    reloadIfOld: async () => void (readCache() || (await reload())),
    clearAndReload() {
      removeStorage(cacheKey)
      removeStorage(timeKey)
      banners.value = undefined
      return fetchBanners()
    },
  }
}
