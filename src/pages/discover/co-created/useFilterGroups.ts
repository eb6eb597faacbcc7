import { computed, inject, provide, reactive, type InjectionKey } from 'vue'
import { defaultGroups, loadGroups, type FilterGroup } from './filter-groups'
import type { Kind } from './kinds'

interface Catalogue {
  groups?: FilterGroup[]
  status: 'idle' | 'loading' | 'error'
}
type Catalogues = Partial<Record<Kind, Catalogue>>

const cataloguesKey: InjectionKey<Catalogues> = Symbol('filter groups')

/**
 * Called by the discover page, so that the filter options are loaded only once, and are still there when the user
 * comes back to a tab.
 */
export const provideFilterGroups = () => provide(cataloguesKey, reactive({}))

export function useFilterGroups(kind: Kind) {
  const catalogues = inject(cataloguesKey, () => reactive<Catalogues>({}), true)
  catalogues[kind] ??= { status: 'idle' }
  const catalogue = catalogues[kind]

  async function load() {
    if (catalogue.groups || catalogue.status === 'loading') return
    catalogue.status = 'loading'
    try {
      catalogue.groups = await loadGroups[kind]()
      catalogue.status = 'idle'
    } catch {
      catalogue.status = 'error'
    }
  }
  void load()
  return { groups: computed(() => catalogue.groups ?? defaultGroups[kind]), catalogue, load }
}
