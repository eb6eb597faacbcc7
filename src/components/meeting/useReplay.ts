import { computed, onScopeDispose, readonly, ref, type Ref } from 'vue'
import type { MeetingEntry } from '@/api/records/world-story'
import { textUpTo } from '@/shell/formatters'

const betweenEntries = 200
const longContent = 80
const paceOf = ({ content }: MeetingEntry) => (content.length > longContent ? 12 : 20)

/**
 * A discussion that types itself out. What has been said stands still; only `typed` changes with every character.
 */
export function useReplay(entries: Ref<readonly MeetingEntry[]>) {
  const said = ref(entries.value.length)
  const typed = ref('')
  const replaying = ref(false)
  let timer: ReturnType<typeof setTimeout> | undefined
  /** Once its timer is cleared it never ends, and the replay that waits for it is over. */
  const pause = (time: number) => new Promise<void>((resolve) => (timer = setTimeout(resolve, time)))

  /** Shows all of it at once. */
  function finish() {
    clearTimeout(timer)
    said.value = entries.value.length
    replaying.value = false
    typed.value = ''
  }
  onScopeDispose(() => clearTimeout(timer))

  function show(all: readonly MeetingEntry[]) {
    entries.value = all
    finish()
  }

  /** Types from this place on; what stands before it is there already. */
  async function replay(all: readonly MeetingEntry[], from: number) {
    show(all)
    if (from >= all.length) return
    replaying.value = true
    for (said.value = from; said.value < all.length; said.value++) {
      const entry = all[said.value]
      typed.value = ''
      if (said.value > from) await pause(betweenEntries)
      for (let length = 1; length <= entry.content.length; length++) {
        typed.value = textUpTo(entry.content, length)
        await pause(paceOf(entry))
      }
    }
    finish()
  }

  return {
    /** The whole discussion, also what is still to be typed. */
    entries,
    shown: computed(() => entries.value.slice(0, said.value)),
    typing: computed(() => (replaying.value ? entries.value[said.value] : undefined)),
    typed: readonly(typed),
    replaying: readonly(replaying),
    show,
    replay,
    finish,
  }
}
