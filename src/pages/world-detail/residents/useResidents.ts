import { reactive } from 'vue'
import { api } from '@/api'
import type { Resident } from '@/api/records/world'
import { isSameId } from '@/api/replies'
import { readListPage } from '@/composables/list-page'
import { usePagedList } from '@/composables/usePagedList'
import { nameOf } from './resident-texts'
import type { Role } from './role/role'

export type Residents = ReturnType<typeof useResidents>

/** Who lives in the world. */
export function useResidents(worldId: number) {
  const rows = ({ characters }: { characters?: Resident[] }) => characters
  const list = usePagedList<Resident>(
    ({ page }) => api.getMainCharacters({ worldview_id: worldId, page, page_size: 10 }),
    { pageSize: 10, rows },
  )

  /** As they are now, however many others live there; undefined while the service does not say. */
  const findNamed = (keyword: string) =>
    api
      .getMainCharacters({ worldview_id: worldId, keyword, page: 1, page_size: 50 })
      .then((reply) => readListPage<Resident>(reply, rows).rows)
      .catch(() => undefined)

  return reactive({
    ...list,
    /** Whether somebody lives there as just that. */
    async holds({ name, ids }: Role, role_title: string) {
      const [[key, id]] = Object.entries(ids) as [[keyof Resident, unknown]]
      const found = await findNamed(name)
      return found?.some((resident) => isSameId(resident[key], id) && resident.role_title === role_title)
    },
    async lacks(who: Resident) {
      const found = await findNamed(nameOf(who))
      return found?.every(({ id }) => !isSameId(id, who.id))
    },
  })
}
