import { ref } from 'vue'
import type { Session } from '../session/useSession'
import { fetchMessages, messagesPerPage } from './fetch-messages'
import { isPending, type Messages } from './useMessages'

/** Loads older messages page by page while the user scrolls up. */
export function useOlderMessages({ chatSession }: Session, messages: Messages) {
  const status = ref<'more' | 'loading' | 'error' | 'nomore'>('more')

  /** The number of the next page to load. If the last loaded page is incomplete, it is loaded again. */
  const nextPage = () =>
    Math.floor(messages.list.value.filter((message) => !isPending(message)).length / messagesPerPage) + 1

  async function loadOlderMessages() {
    if (status.value === 'loading' || status.value === 'nomore') return
    status.value = 'loading'
    try {
      for (let page = nextPage(); ; page++) {
        const received = await fetchMessages(chatSession.value.id!, page)
        const isLastPage = received.length < messagesPerPage
        // When messages are sent or deleted, the others move to different pages. So most messages of this page may
        // already be in the list. In that case, load the next page as well.
        const hasFewNew = messages.merge(received) < messagesPerPage / 2
        if (hasFewNew && !isLastPage) continue
        status.value = isLastPage ? 'nomore' : 'more'
        return
      }
    } catch {
      status.value = 'error'
    }
  }

  return { status, loadOlderMessages }
}
