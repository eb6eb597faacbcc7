import { computed, ref, shallowRef } from 'vue'
import { partsOf, turnOf, type ChatTurn, type PendingImage } from './chat-turn'

/** What the user is about to say. */
export function useWriting() {
  const text = ref('')
  const image = shallowRef<PendingImage>()
  /** What stood there before a suggestion took its place. */
  let aside: string | undefined
  let suggested = ''

  function suggest(suggestion: string) {
    aside ??= text.value
    text.value = suggested = suggestion
  }

  function restoreAside() {
    if (aside !== undefined) text.value = aside
    aside = undefined
  }

  /** It is on its way. What has been typed or chosen since stays. */
  function clear(turn: ChatTurn) {
    const sent = partsOf(turn)
    if (image.value?.url === sent.image?.url) image.value = undefined
    if (text.value.trim() !== sent.text) return
    text.value = ''
    restoreAside()
  }

  /** It was not taken. What has been chosen or put back meanwhile stays. */
  function giveBack(turn: ChatTurn) {
    const parts = partsOf(turn)
    text.value ||= parts.text
    image.value ??= parts.image
  }

  return {
    text,
    /** What the user has written: a suggestion that they are still asked about is not theirs. */
    own: () => (text.value === suggested ? (aside ?? suggested) : text.value),
    image,
    turn: computed(() => turnOf(text.value, image.value)),
    suggest,
    restoreAside,
    clear,
    giveBack,
  }
}

export type Writing = ReturnType<typeof useWriting>
