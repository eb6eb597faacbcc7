import { computed, ref } from 'vue'
import type { ComicTextLayer, LayerPosition } from '@/api/records/comics'
import type { Id } from '@/api/records/reply'
import { isSameId } from '@/api/replies'
import { useNewestRequest } from '@/composables/useNewestRequest'
import { showConfirm } from '@/shell/dialogs'
import { callComicAction } from '../calls/comic-action'
import { makeChange } from '../calls/make-change'
import { longestText, newLayer } from './text-layer'
import { useLayerSaving } from './useLayerSaving'
import { isRewritten, type ChangedLayer } from './useLayers'

type Editor = Parameters<typeof useLayerSaving>[0]

/** What an author does with the texts and bubbles of a page, and the panel in which they do it. */
export function useTexts(editor: Editor) {
  const { projectId, pages, layers, showMessage } = editor
  const saving = useLayerSaving(editor)

  const showTextLayerPanel = ref(false)
  /** The one that the panel shows alone. */
  const editingLayerId = ref<Id>()
  const closingLayerPanel = ref(false)
  const addingLayer = ref(false)
  const deletingLayer = ref<Id>()
  /** Layers that were dragged and are on their way to the service. */
  const placing = ref(0)

  const newestLayers = useNewestRequest()
  async function reloadLayers() {
    const page = pages.currentPage.value
    if (!page) return
    const body = { project_id: projectId.value, page_id: page.id }
    const showLayers = layers.trackRequest()
    const reply = await newestLayers(callComicAction('list_layers', body))
    if (reply && isSameId(pages.currentPage.value?.id, page.id)) showLayers(reply.layers, page.id)
  }

  function openTextLayerPanel() {
    if (!pages.list.value.length) return showMessage('请先完成一键分镜')
    if (!pages.currentPage.value) return showMessage('请先选择页面')
    editingLayerId.value = undefined
    showTextLayerPanel.value = true
  }
  function openLayer(id: Id) {
    editingLayerId.value = id
    showTextLayerPanel.value = true
  }

  /** Resolves with false when a text has to be shortened first. What the service refuses stays as it was typed. */
  async function sendTexts() {
    if (closingLayerPanel.value) return false
    const isTooLong = (change: ChangedLayer) =>
      isRewritten(change) && change.layer.content.trim().length > longestText
    if ([...layers.changed.values()].some(isTooLong)) {
      showMessage(`文字内容最多 ${longestText} 字`)
      return false
    }
    closingLayerPanel.value = true
    await saving.saveTexts()
    closingLayerPanel.value = false
    return true
  }

  async function changeLayers(action: string, fields: object, isMade: () => boolean) {
    const page = pages.currentPage.value!
    const request = callComicAction(action, { project_id: projectId.value, ...fields })
    try {
      await makeChange(request.catch(pages.rethrowAndReloadIfGone), reloadLayers, isMade)
      saving.outdatePage(page.id)
      return true
    } catch (failure) {
      showMessage((failure as Error).message)
      return false
    }
  }

  async function addLayer(type: ComicTextLayer['layer_type']) {
    const page_id = pages.currentPage.value?.id
    if (page_id === undefined || addingLayer.value) return
    addingLayer.value = true
    const count = layers.list.value.length
    const fields = { page_id, ...newLayer(type, layers.list.value), skip_bubble_png: true }
    if (await changeLayers('save_layer', fields, () => layers.list.value.length > count))
      showMessage('图层已添加')
    addingLayer.value = false
  }

  async function deleteLayer(id: Id) {
    if (!(await showConfirm('确定要删除该图层吗？删除后不可恢复。'))) return
    deletingLayer.value = id
    const isDeleted = await changeLayers('delete_layer', { layer_id: id }, () => !layers.layerOf(id))
    if (isDeleted && `${editingLayerId.value}` === `${id}`) editingLayerId.value = undefined
    deletingLayer.value = undefined
  }

  return {
    ...saving,
    showTextLayerPanel,
    editingLayerId,
    closingLayerPanel,
    addingLayer,
    deletingLayer,
    placing,
    openTextLayerPanel,
    openLayer,
    addLayer,
    deleteLayer,
    async showAllLayers() {
      if (await sendTexts()) editingLayerId.value = undefined
    },
    /** A second Back does not wait for what is on its way. */
    async closeTextLayerPanel() {
      if (closingLayerPanel.value || (await sendTexts())) showTextLayerPanel.value = false
    },
    async moveLayer(id: Id, position: LayerPosition) {
      placing.value++
      saving.changeLayer(id, { position_json: position })
      await Promise.all([saving.savePlace(id), new Promise((done) => setTimeout(done, 300))])
      await reloadLayers().catch(() => {})
      placing.value--
    },
    /** What the page waits for, in words. */
    busyText: computed(() => {
      if (addingLayer.value) return '添加文字图层中...'
      if (deletingLayer.value !== undefined) return '加载中...'
      return closingLayerPanel.value ? '保存中…' : ''
    }),
  }
}
