import { computed, onScopeDispose, readonly, ref, type Ref } from 'vue'
import type { MeetingEntry } from '@/api/records/world-story'
import { textUpTo } from '@/shell/formatters'

const entryPauseMs = 200
const longMessageLength = 80
const typingPauseMs = ({ content }: MeetingEntry) => (content.length > longMessageLength ? 12 : 20)

/**
 * Types out the messages of a discussion one after the other. Only `visibleText` changes with every letter, so that
 * the finished messages are not re-rendered.
 */
export function useTypingAnimation(meetingEntries: Ref<readonly MeetingEntry[]>) {
  const visibleCount = ref(meetingEntries.value.length)
  const visibleText = ref('')
  const replaying = ref(false)
  let timer: ReturnType<typeof setTimeout> | undefined
  /** Never resolves if its timer is cleared. That is how the animation is stopped. */
  const pause = (time: number) => new Promise<void>((resolve) => (timer = setTimeout(resolve, time)))

  /** Skips the rest of the typing animation and shows all messages. */
  function finish() {
    clearTimeout(timer)
    visibleCount.value = meetingEntries.value.length
    replaying.value = false
    visibleText.value = ''
  }
  onScopeDispose(() => clearTimeout(timer))

  function showAll(all: readonly MeetingEntry[]) {
    meetingEntries.value = all
    finish()
  }

  /** Types out the messages from `firstIndex` on. The earlier ones are shown at once. */
  async function replayDiscussion(all: readonly MeetingEntry[], firstIndex: number) {
    showAll(all)
    if (firstIndex >= all.length) return
    replaying.value = true
    for (visibleCount.value = firstIndex; visibleCount.value < all.length; visibleCount.value++) {
      const entry = all[visibleCount.value]
      visibleText.value = ''
      if (visibleCount.value > firstIndex) await pause(entryPauseMs)
      for (let length = 1; length <= entry.content.length; length++) {
        visibleText.value = textUpTo(entry.content, length)
        await pause(typingPauseMs(entry))
      }
    }
    finish()
  }

  return {
    /** The whole discussion, including messages that are not typed out yet. */
    meetingEntries,
    visibleEntries: computed(() => meetingEntries.value.slice(0, visibleCount.value)),
    typingEntry: computed(() => (replaying.value ? meetingEntries.value[visibleCount.value] : undefined)),
    visibleText: readonly(visibleText),
    replaying: readonly(replaying),
    showAll,
    replayDiscussion,
    finish,
  }
}
