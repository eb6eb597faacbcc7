import { useTimeoutFn } from '@vueuse/core'
import { shallowRef } from 'vue'
import { sideName, type Gift, type VoteSide } from '../manuscript'

interface Notice {
  picture: string
  title: string
  /**
   * Details of a gift. Screen readers read out only messages with a note. Messages about a vote have none, because
   * the vote button already says the same.
   */
  note?: string
}

const voteDurationMs = 1750
const giftDurationMs = 3600

/** The message that appears over a card for a moment after a vote or a gift. */
export function useActionNotice() {
  const notice = shallowRef<Notice>()
  const clear = () => void (notice.value = undefined)
  const voteTimer = useTimeoutFn(clear, voteDurationMs, { immediate: false })
  const giftTimer = useTimeoutFn(clear, giftDurationMs, { immediate: false })

  function show(newNotice: Notice, timer: typeof voteTimer) {
    voteTimer.stop()
    giftTimer.stop()
    notice.value = newNotice
    timer.start()
  }

  return {
    notice,
    clear,
    showVote: (side: VoteSide) =>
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
