import { ref } from 'vue'
import { api } from '@/api'
import type { Id } from '@/api/records/reply'
import type { ContinentTemplate } from '@/api/records/world'
import { showConfirm } from '@/shell/dialogs'
import { useWorldWizard } from '../world'
import { autoLayoutContinents, templateSize } from './auto-layout'
import type { Continent } from './continents'
import { gridOf } from './grid'
import { nameOf } from './naming-options'

const maxContinents = 12
/**
 * How long taps are ignored after a continent was deleted. The other continents move then, so a tap may hit the wrong
 * one.
 */
const settlingMs = 350

function newContinent(template: ContinentTemplate, z_index: number): Continent {
  const { w, h } = templateSize(template)
  return {
    id: `tmp_${Date.now()}`,
    is_tmp: true,
    template_id: template.id,
    template_name: template.name,
    template_icon: template.icon,
    custom_name: template.name,
    custom_desc: '',
    world_x_pct: 0,
    world_y_pct: 0,
    width_pct: w,
    height_pct: h,
    rotation: 0,
    z_index,
    grid_rows: template.grid_rows || 6,
    grid_cols: template.grid_cols || 8,
    grid_data: [],
  }
}

/** Adds continents to the canvas of the world, opens and deletes them. */
export function useContinents() {
  const { plan, catalogues, showPageToast } = useWorldWizard()
  const selectedId = ref<Id>()
  let deletedAt = 0
  const isSettling = () => Date.now() - deletedAt < settlingMs
  const layOut = () => autoLayoutContinents(plan.continents, catalogues.templates)

  function addContinentFromTemplate(template: ContinentTemplate) {
    if (plan.continents.length >= maxContinents) return void showPageToast(`最多可放置${maxContinents}块大陆`)
    plan.continents.push(newContinent(template, plan.continents.length))
    layOut()
    const continent = plan.continents.at(-1)!
    selectedId.value = continent.id
    return continent
  }

  function deleteContinent({ id }: Continent) {
    deletedAt = Date.now()
    plan.continents = plan.continents.filter((continent) => continent.id !== id)
    if (selectedId.value === id) selectedId.value = undefined
    layOut()
  }

  /**
   * Deletes a continent. If it has a description or elements, the user has to confirm this, because the delete button
   * is easily tapped by mistake.
   */
  async function confirmAndDelete(continent: Continent) {
    if (isSettling()) return
    const hasContent = continent.grid_data.length || continent.custom_desc || continent.typed?.desc
    const question = `「${nameOf(continent)}」的介绍和内部元素会一并删除，确定删除吗？`
    if (!hasContent || (await showConfirm(question))) deleteContinent(continent)
  }

  async function clearAllContinents() {
    if (!(await showConfirm('确定清空世界上所有大陆吗？此操作不可撤销！'))) return
    plan.continents = []
    selectedId.value = undefined
    if (!plan.draftWorldId) return
    // An error is ignored, because the next save of the layout replaces the old continents anyway.
    await api.saveWorldLayout({ worldview_id: plan.draftWorldId, continents: [] }).catch(() => {})
  }

  function openContinentGrid(continent: Continent) {
    if (isSettling()) return
    plan.openGrid = { continentId: continent.id, cells: gridOf(continent) }
  }

  return {
    selectedId,
    addContinentFromTemplate,
    deleteContinent,
    confirmAndDelete,
    clearAllContinents,
    openContinentGrid,
  }
}
