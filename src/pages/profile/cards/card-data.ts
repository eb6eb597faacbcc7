import { inject, onScopeDispose, provide, shallowRef, type InjectionKey } from 'vue'
import type { ApiReply } from '@/api/records/reply'
import { isSuccess } from '@/api/replies'
import { retryFailedImages } from '@/composables/useFailedImages'
import { useNewestRequest } from '@/composables/useNewestRequest'
import { onShow } from '@/platform/page-hooks'
import { hasLoginToken } from '@/shell/login-gates'

type Load = () => Promise<unknown>
const key: InjectionKey<(load: Load) => void> = Symbol('cards')

/**
 * Loads the cards of the profile page. Each card registers a function with `registerLoader`. This function runs
 * whenever the page is shown to a signed-in user. `reload` runs the functions of all cards when the user pulls the
 * page down.
 */
export function provideCardLoading() {
  const loaders = new Set<Load>()

  function registerLoader(load: Load) {
    loaders.add(load)
    onShow(() => {
      if (hasLoginToken()) void load()
    })
    onScopeDispose(() => loaders.delete(load))
  }
  provide(key, registerLoader)

  async function reload() {
    await Promise.all([...loaders].map((load) => load()))
    retryFailedImages()
  }
  return { registerLoader, reload }
}

/**
 * The data of one card. It is undefined during the first request, while the page keeps space free for the card. It is
 * null if there is nothing to show. If a later request fails, the old data stays.
 */
export function useCardData<T>(load: () => Promise<ApiReply<T>>) {
  const data = shallowRef<T | null>()
  const ifNewest = useNewestRequest()
  inject(key)!(async () => {
    const reply = await ifNewest(load()).catch(() => null)
    if (reply === undefined) return
    if (isSuccess(reply) && reply?.data) data.value = reply.data
    else data.value ??= null
  })
  return data
}
