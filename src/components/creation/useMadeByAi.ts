import { ref, watch } from 'vue'

/**
 * Returns a flag to set when AI has generated something. It becomes false once the content is empty, because whatever
 * is filled in afterwards may be the user's own.
 */
export function useMadeByAi(hasContent: () => boolean) {
  const isMadeByAi = ref(false)
  watch(hasContent, (hasContentNow) => hasContentNow || (isMadeByAi.value = false), { flush: 'sync' })
  return isMadeByAi
}
