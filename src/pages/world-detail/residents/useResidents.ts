import { reactive } from 'vue'
import { api } from '@/api'
import type { Resident } from '@/api/records/world'
import { usePagedList } from '@/composables/usePagedList'

export type Residents = ReturnType<typeof useResidents>

/** Who lives in the world. */
export function useResidents(worldId: number) {
  const list = usePagedList<Resident>(
    ({ page }) => api.getMainCharacters({ worldview_id: worldId, page, page_size: 10 }),
    { pageSize: 10, rows: ({ characters }) => characters },
  )

  /** Whether somebody like that lives there by now. */
  async function holds(who: Partial<Resident>) {
    await list.refresh()
    const fields = Object.keys(who) as (keyof Resident)[]
    return list.rows.value.some((resident) =>
      fields.every((field) => String(resident[field]) === String(who[field])),
    )
  }

  return reactive({ ...list, holds })
}
