import { useIntervalFn } from '@vueuse/core'
import { readonly, ref, shallowRef } from 'vue'
import type { Id } from '@/api/records/reply'

const pace = 30

/** Types out one reply at a time. Its message holds the whole text from the start. */
export function useTypewriter() {
  const typing = shallowRef<Id>()
  const typedChars = ref(0)
  let length = 0

  const { pause, resume } = useIntervalFn(() => ++typedChars.value >= length && finish(), pace, {
    immediate: false,
  })

  function finish() {
    pause()
    typing.value = undefined
  }

  /** The one before is shown whole at once. */
  function typeOutReply(message: Id, text: string) {
    length = text.length
    typedChars.value = 0
    typing.value = message
    resume()
  }

  return { typing: readonly(typing), typedChars: readonly(typedChars), typeOutReply, finish }
}

export type Typewriter = ReturnType<typeof useTypewriter>
