import { computed, inject, provide, reactive, type InjectionKey } from 'vue'
import { defaultGroups, groupLoaders, type FilterGroup } from './filter-groups'
import type { Kind } from './kinds'

interface FilterGroupState {
  groups?: FilterGroup[]
  status: 'idle' | 'loading' | 'error'
}
type FilterGroupStates = Partial<Record<Kind, FilterGroupState>>

const groupStatesKey: InjectionKey<FilterGroupStates> = Symbol('filter groups')

/**
 * Called by the discover page, so that the filter options are loaded only once, and are still there when the user
 * comes back to a tab.
 */
export const provideFilterGroups = () => provide(groupStatesKey, reactive({}))

export function useFilterGroups(kind: Kind) {
  const groupStates = inject(groupStatesKey, () => reactive<FilterGroupStates>({}), true)
  groupStates[kind] ??= { status: 'idle' }
  const groupState = groupStates[kind]

  async function loadFilterOptions() {
    if (groupState.groups || groupState.status === 'loading') return
    groupState.status = 'loading'
    try {
      groupState.groups = await groupLoaders[kind]()
      groupState.status = 'idle'
    } catch {
      groupState.status = 'error'
    }
  }
  void loadFilterOptions()
  return { groups: computed(() => groupState.groups ?? defaultGroups[kind]), groupState, loadFilterOptions }
}
