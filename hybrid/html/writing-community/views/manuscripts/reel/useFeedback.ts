import { useTimeoutFn } from '@vueuse/core'
import { shallowRef } from 'vue'
import { sideName, type Gift, type Side } from '../manuscript'

interface Feedback {
  picture: string
  title: string
  /** Details of a gift. Screen readers read the message only if it has a note. */
  note?: string
}

const voteDurationMs = 1750
const giftDurationMs = 3600

/** The message that appears over a card for a moment after a vote or a gift. */
export function useFeedback() {
  const feedback = shallowRef<Feedback>()
  const clear = () => void (feedback.value = undefined)
  const voteTimer = useTimeoutFn(clear, voteDurationMs, { immediate: false })
  const giftTimer = useTimeoutFn(clear, giftDurationMs, { immediate: false })

  function show(next: Feedback, timer: typeof voteTimer) {
    voteTimer.stop()
    giftTimer.stop()
    feedback.value = next
    timer.start()
  }

  return {
    feedback,
    clear,
    showVote: (side: Side) =>
      show(
        {
          picture: `/static/writing-v2/editorial-vote-${side === 1 ? 'support' : 'rewrite'}.webp`,
          title: sideName(side),
        },
        voteTimer,
      ),
    showGift: ([name, side, price, points, picture]: Gift) =>
      show(
        { picture, title: `${name}已送出`, note: `${sideName(side)} +${points} 点 · ${price} 啾币` },
        giftTimer,
      ),
  }
}
