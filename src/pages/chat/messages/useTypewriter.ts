import { useIntervalFn } from '@vueuse/core'
import { readonly, ref, shallowRef } from 'vue'
import type { Id } from '@/api/records/reply'

const msPerCharacter = 30

/** Shows a new reply letter by letter. The message itself contains the whole text from the start. */
export function useTypewriter() {
  const typingId = shallowRef<Id>()
  const typedChars = ref(0)
  let fullLength = 0

  const { pause, resume } = useIntervalFn(
    () => ++typedChars.value >= fullLength && finish(),
    msPerCharacter,
    { immediate: false },
  )

  function finish() {
    pause()
    typingId.value = undefined
  }

  /** Starts to type out a reply. If another one is still being typed out, its full text appears at once. */
  function typeOutReply(id: Id, text: string) {
    fullLength = text.length
    typedChars.value = 0
    typingId.value = id
    resume()
  }

  return { typingId: readonly(typingId), typedChars: readonly(typedChars), typeOutReply, finish }
}

export type Typewriter = ReturnType<typeof useTypewriter>
