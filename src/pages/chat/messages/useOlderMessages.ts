import { ref } from 'vue'
import type { Session } from '../session/useSession'
import { fetchMessages, messagesPerPage } from './fetch-messages'
import { isOnItsWay, type Messages } from './useMessages'

/** What was said before, page by page. */
export function useOlderMessages({ session }: Session, messages: Messages) {
  const status = ref<'more' | 'loading' | 'error' | 'nomore'>('more')

  /** The one on which the oldest message held now stands, or the next. */
  const nextPage = () =>
    Math.floor(messages.messages.value.filter((message) => !isOnItsWay(message)).length / messagesPerPage) + 1

  async function loadOlderMessages() {
    if (status.value === 'loading' || status.value === 'nomore') return
    status.value = 'loading'
    try {
      for (let page = nextPage(); ; page++) {
        const received = await fetchMessages(session.value.id!, page)
        const isLast = received.length < messagesPerPage
        // Turns that came or went leave little that is new on a page.
        const isMeagre = messages.join(received) < messagesPerPage / 2
        if (isMeagre && !isLast) continue
        status.value = isLast ? 'nomore' : 'more'
        return
      }
    } catch {
      status.value = 'error'
    }
  }

  return { status, loadOlderMessages }
}
