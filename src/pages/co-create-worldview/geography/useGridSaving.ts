import { ref } from 'vue'
import { api } from '@/api'
import { isReplyLost, outcomeOf, refusalReason } from '@/api/outcomes'
import type { Id } from '@/api/records/reply'
import { isSuccess, replyData, parseRecord } from '@/api/replies'
import { useWorldWizard } from '../world'
import { layoutRequestBody, type Continent } from './continents'
import { withoutTypedTexts, type Grid } from './grid'

/**
 * Saves the rivers, towns and other elements that the user has placed on a continent. A new continent is saved first,
 * since the service needs its id.
 */
export function useGridSaving(elementName: (id: number | null) => string | undefined) {
  const { plan, draft, clickLock, moderateTexts, showPageToast } = useWorldWizard()
  const saving = ref(false)

  function failWithToast(reason: string) {
    showPageToast(reason)
    return false
  }

  async function saveNewContinent(worldId: Id, continent: Continent) {
    const reply = await outcomeOf(api.saveWorldLayout(layoutRequestBody(worldId, plan.continents)))
    if (isReplyLost(reply)) return failWithToast('保存失败，请重试')
    if (!isSuccess(reply)) return failWithToast(`保存世界布局失败：${refusalReason(reply, '请重试')}`)
    const savedIds = parseRecord(replyData(reply).id_mapping)
    if (!savedIds) return failWithToast('保存世界布局返回数据异常，请刷新后重试')
    const id = savedIds[continent.id]
    if (!id) return failWithToast('无法获取大陆真实ID，请刷新页面重试')
    Object.assign(continent, { id, is_tmp: false })
    if (plan.openGrid) plan.openGrid.continentId = id
    return true
  }

  const textsIn = (grid: Grid) =>
    grid
      .flat()
      .filter(({ element_id, is_sea }) => element_id && !is_sea)
      .flatMap(({ x, y, element_id, region_name, region_desc }) => {
        const region = region_name
          ? `「${region_name}」`
          : `${elementName(element_id) || '未知元素'}(${x},${y})`
        return [
          { text: region_name.trim(), label: `${region} - 名称` },
          { text: region_desc.trim(), label: `${region} - 介绍` },
        ]
      })
      .filter(({ text }) => text)

  async function save(continent: Continent, grid: Grid) {
    const worldview_id = await draft.ensureWorldDraft()
    if (!worldview_id) return false
    const isNew = String(continent.id).startsWith('tmp_')
    if (isNew && !(await saveNewContinent(worldview_id, continent))) return false
    const { id: continent_id } = continent
    if (!(Number(continent_id) > 0)) return failWithToast('大陆ID异常，请刷新页面重试')
    if (!(await moderateTexts(textsIn(grid), '检测到不合规内容，请修改后再保存：'))) return false
    const reply = await outcomeOf(api.saveContinentGrid({ worldview_id, continent_id, grid }))
    if (isReplyLost(reply)) return failWithToast('保存网格失败，请刷新后重试')
    return isSuccess(reply) || failWithToast(`保存网格失败：${refusalReason(reply, '请重试')}`)
  }

  async function saveGridAndReturn(continent: Continent, cells: Grid) {
    if (saving.value || !clickLock.tryClickLock(3000)) return
    saving.value = true
    if (await save(continent, withoutTypedTexts(cells))) {
      continent.grid_data = cells
      plan.openGrid = null
    }
    saving.value = false
    // The lock of 3 seconds was for a slow save. From now on, only a double tap has to be ignored.
    clickLock.holdClickLock(500)
  }

  return { saving, saveGridAndReturn }
}
