import { reactive } from 'vue'
import { api } from '@/api'
import type { Resident } from '@/api/records/world'
import { isSameId } from '@/api/replies'
import { readListPage } from '@/composables/list-page'
import { usePagedList } from '@/composables/usePagedList'
import { nameOf } from './resident-texts'
import type { Role } from './role/role'

export type Residents = ReturnType<typeof useResidents>

/** The residents of a world: the main characters that its creator has added. */
export function useResidents(worldId: number) {
  const readRows = ({ characters }: { characters?: Resident[] }) => characters
  const list = usePagedList<Resident>(
    ({ page }) => api.getMainCharacters({ worldview_id: worldId, page, page_size: 10 }),
    { pageSize: 10, readRows },
  )

  /**
   * Searches the world's main characters by name, since the list on the page may not be loaded completely. Resolves
   * with undefined if the request fails.
   */
  const findByName = (keyword: string) =>
    api
      .getMainCharacters({ worldview_id: worldId, keyword, page: 1, page_size: 50 })
      .then((reply) => readListPage<Resident>(reply, readRows).rows)
      .catch(() => undefined)

  return reactive({
    ...list,
    /** Whether the service has saved `role_title` for this character. Used if the reply to the save was lost. */
    async checkRoleSaved({ name, idParams }: Role, role_title: string) {
      const [[key, id]] = Object.entries(idParams) as [[keyof Resident, unknown]]
      const found = await findByName(name)
      return found?.some((resident) => isSameId(resident[key], id) && resident.role_title === role_title)
    },
    async checkRemoved(who: Resident) {
      const found = await findByName(nameOf(who))
      return found?.every(({ id }) => !isSameId(id, who.id))
    },
  })
}
