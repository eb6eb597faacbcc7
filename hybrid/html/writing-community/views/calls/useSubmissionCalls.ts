import { reactive, ref, watch } from 'vue'
import type { WritingCall } from '@/api/records/writing-community'
import { isSameId, rowsOrEmpty } from '@/api/replies'
import { usePagedList, type PageRequest } from '@/composables/usePagedList'
import { writingV2Request } from '../../request'

interface CallsPage {
  items: WritingCall[]
  has_more: boolean
  filters?: { platforms?: string[]; categories?: string[] }
  /** The call for submissions with the requested id `focus_id`. Null or an empty record if it was deleted. */
  focus?: WritingCall | null
}

const stateOf = ({ archived }: WritingCall) => (archived ? 'archived' : 'active')

/**
 * The list of calls for submissions, with its filters. If the page was opened from a link to one of them,
 * `linkedCallId` is its id, otherwise 0. Until the user changes a filter, the linked call for submissions is always on
 * the first page: if the service lists it on a later one, it comes first in the list.
 */
export function useSubmissionCalls(linkedCallId: number) {
  const chosenFilters = reactive({ state: 'active', platform: '', category: '', sort: 'deadline' })
  /** The id of the linked call for submissions. 0 if there is none, or when the user has changed a filter. */
  const focusedId = ref(linkedCallId)

  async function fetchCallPage({ page }: PageRequest): Promise<CallsPage> {
    const isFirst = page === 1
    const reply = await writingV2Request<CallsPage>('calls', {
      ...chosenFilters,
      page,
      with_filters: isFirst ? 1 : null,
      focus_id: (isFirst && focusedId.value) || null,
    })
    const focus = isFirst && focusedId.value ? reply.focus : undefined
    if (!focus?.id) return reply
    if (stateOf(focus) !== chosenFilters.state) {
      // The linked call for submissions has ended, so it is not in the list of active ones. Load the list of ended
      // ones.
      chosenFilters.state = stateOf(focus)
      return fetchCallPage({ page, cursor: '' })
    }
    const items = rowsOrEmpty<WritingCall>(reply)
    return items.some(({ id }) => isSameId(id, focus.id)) ? reply : { ...reply, items: [focus, ...items] }
  }

  const list = reactive(usePagedList<WritingCall>(fetchCallPage))
  void list.reload()

  /** The platforms and categories to choose from. The service sends them with the first page only. */
  const availableFilters = ref<CallsPage['filters']>({})
  watch(
    () => list.lastPageData.filters,
    (filters) => filters && (availableFilters.value = filters),
  )

  function changeFilters(changes: Partial<typeof chosenFilters>) {
    focusedId.value = 0
    Object.assign(chosenFilters, changes)
    void list.clearAndReload()
  }

  return { chosenFilters, availableFilters, focusedId, list, changeFilters }
}
