import { useTimeoutFn } from '@vueuse/core'
import { computed, ref } from 'vue'
import { textUpTo } from '@/shell/formatters'

const startDelayMs = 300
const nextDelayMs = () => 42 + Math.random() * 28

/** Shows a text letter by letter, as if somebody were typing it. Call `type` with the text to start. */
export function useTypingEffect() {
  const text = ref('')
  const length = ref(0)
  const delayMs = ref(0)
  const typing = computed(() => length.value < text.value.length)

  const { start } = useTimeoutFn(
    () => {
      length.value++
      delayMs.value = nextDelayMs()
      if (typing.value) start()
    },
    delayMs,
    { immediate: false },
  )

  function type(whole: string) {
    text.value = whole
    length.value = 0
    delayMs.value = startDelayMs
    if (whole) start()
  }

  return { typed: computed(() => textUpTo(text.value, length.value)), typing, type }
}
