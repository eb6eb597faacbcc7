import { reactive } from 'vue'
import { api } from '@/api'
import type { Resident } from '@/api/records/world'
import { usePagedList } from '@/composables/usePagedList'

export type Residents = ReturnType<typeof useResidents>

/** Who lives in the world. */
export const useResidents = (worldId: number) =>
  reactive(
    usePagedList<Resident>(
      ({ page }) => api.getMainCharacters({ worldview_id: worldId, page, page_size: 10 }),
      { pageSize: 10, rows: ({ characters, list }) => characters ?? list },
    ),
  )
