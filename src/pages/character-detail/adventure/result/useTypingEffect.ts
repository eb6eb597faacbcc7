import { useTimeoutFn } from '@vueuse/core'
import { computed, ref } from 'vue'
import { textUpTo } from '@/shell/formatters'

const startDelayMs = 300
const nextDelayMs = () => 42 + Math.random() * 28

/** Shows a text letter by letter, as if somebody were typing it. Call `startTyping` with the text to start. */
export function useTypingEffect() {
  const text = ref('')
  const typedLength = ref(0)
  const delayMs = ref(0)
  const typing = computed(() => typedLength.value < text.value.length)

  const { start } = useTimeoutFn(
    () => {
      typedLength.value++
      delayMs.value = nextDelayMs()
      if (typing.value) start()
    },
    delayMs,
    { immediate: false },
  )

  function startTyping(newText: string) {
    text.value = newText
    typedLength.value = 0
    delayMs.value = startDelayMs
    if (newText) start()
  }

  return { visibleText: computed(() => textUpTo(text.value, typedLength.value)), typing, startTyping }
}
