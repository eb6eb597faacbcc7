import { useTimeoutFn } from '@vueuse/core'
import { computed, ref } from 'vue'
import { textUpTo } from '@/shell/formatters'

const beforeFirst = 300
const paceOfHand = () => 42 + Math.random() * 28

/** A text that is written by hand, as it were. */
export function useTyped() {
  const text = ref('')
  const length = ref(0)
  const pause = ref(0)
  const typing = computed(() => length.value < text.value.length)

  const { start } = useTimeoutFn(
    () => {
      length.value++
      pause.value = paceOfHand()
      if (typing.value) start()
    },
    pause,
    { immediate: false },
  )

  function type(whole: string) {
    text.value = whole
    length.value = 0
    pause.value = beforeFirst
    if (whole) start()
  }

  return { typed: computed(() => textUpTo(text.value, length.value)), typing, type }
}
