import { ref, watch } from 'vue'

/** Whether AI has made something: no longer once none of it is left, whoever fills it in anew. */
export function useMadeByAi(isThere: () => boolean) {
  const byAi = ref(false)
  watch(isThere, (isLeft) => isLeft || (byAi.value = false), { flush: 'sync' })
  return byAi
}
