import { useTimeoutFn } from '@vueuse/core'
import { shallowRef } from 'vue'
import { sideName, type Gift, type Side } from '../manuscript'

interface Feedback {
  picture: string
  title: string
  /** Told to whoever cannot see it as well. */
  note?: string
}

const ofVote = 1750
const ofGift = 3600

/** What stands over a card for a moment after its reader has judged it. */
export function useFeedback() {
  const feedback = shallowRef<Feedback>()
  const clear = () => void (feedback.value = undefined)
  const vote = useTimeoutFn(clear, ofVote, { immediate: false })
  const gift = useTimeoutFn(clear, ofGift, { immediate: false })

  function show(next: Feedback, timer: typeof vote) {
    vote.stop()
    gift.stop()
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
        vote,
      ),
    showGift: ([name, side, price, points, picture]: Gift) =>
      show(
        { picture, title: `${name}已送出`, note: `${sideName(side)} +${points} 点 · ${price} 啾币` },
        gift,
      ),
  }
}
