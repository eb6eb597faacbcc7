import { inject, onScopeDispose, provide, shallowRef, type InjectionKey } from 'vue'
import type { ApiReply } from '@/api/records/reply'
import { isSuccess } from '@/api/replies'
import { retryFailedImages } from '@/composables/useFailedImages'
import { useNewestRequest } from '@/composables/useNewestRequest'
import { onShow } from '@/platform/page-hooks'
import { hasLoginToken } from '@/shell/login-gates'

type Load = () => Promise<unknown>
const key: InjectionKey<(load: Load) => void> = Symbol('cards')

/** Every card loads by itself: whenever the page comes into view, and when it is pulled down. */
export function provideCards() {
  const loads = new Set<Load>()

  function onReload(load: Load) {
    loads.add(load)
    onShow(() => void (hasLoginToken() && load()))
    onScopeDispose(() => loads.delete(load))
  }
  provide(key, onReload)

  async function reload() {
    await Promise.all([...loads].map((load) => load()))
    retryFailedImages()
  }
  return { onReload, reload }
}

/**
 * What a card shows: undefined while it is on its way for the first time, when its place is kept free, and null if there
 * is nothing. Whatever could not be loaded again stays as it was.
 */
export function useCardData<T>(load: () => Promise<ApiReply<T>>) {
  const data = shallowRef<T | null>()
  const newest = useNewestRequest()
  inject(key)!(async () => {
    const reply = await newest(load()).catch(() => null)
    if (reply === undefined) return
    if (isSuccess(reply) && reply?.data) data.value = reply.data
    else data.value ??= null
  })
  return data
}
