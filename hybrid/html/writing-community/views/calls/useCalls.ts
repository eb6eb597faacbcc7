import { reactive, ref, watch } from 'vue'
import type { CallForSubmissions } from '@/api/records/writing-community'
import { isSameId, rowsOrEmpty } from '@/api/replies'
import { usePagedList, type PageRequest } from '@/composables/usePagedList'
import { writingV2Request } from '../../request'

interface CallsPage {
  items: CallForSubmissions[]
  has_more: boolean
  filters?: { platforms?: string[]; categories?: string[] }
  /** The call that was asked for by its id; nothing or an empty record when it is gone. */
  focus?: CallForSubmissions | null
}

const stateOf = ({ archived }: CallForSubmissions) => (archived ? 'archived' : 'active')

/** Calls for submissions as their reader wants to see them. `named` stands first until they choose something else. */
export function useCalls(named: number) {
  const wanted = reactive({ state: 'active', platform: '', category: '', sort: 'deadline' })
  const focused = ref(named)

  async function ask({ page }: PageRequest): Promise<CallsPage> {
    const isFirst = page === 1
    const reply = await writingV2Request<CallsPage>('calls', {
      ...wanted,
      page,
      with_filters: isFirst ? 1 : null,
      focus_id: (isFirst && focused.value) || null,
    })
    const focus = isFirst && focused.value ? reply.focus : undefined
    if (!focus?.id) return reply
    if (stateOf(focus) !== wanted.state) {
      wanted.state = stateOf(focus)
      return ask({ page, cursor: '' })
    }
    return {
      ...reply,
      items: [focus, ...rowsOrEmpty<CallForSubmissions>(reply).filter(({ id }) => !isSameId(id, focus.id))],
    }
  }

  const list = reactive(usePagedList<CallForSubmissions>(ask))
  void list.reload()

  /** What can be chosen from; only a first page tells. */
  const offered = ref<CallsPage['filters']>({})
  watch(
    () => list.data.filters,
    (filters) => filters && (offered.value = filters),
  )

  function choose(changes: Partial<typeof wanted>) {
    focused.value = 0
    Object.assign(wanted, changes)
    void list.clearAndReload()
  }

  return { wanted, offered, focused, list, choose }
}
