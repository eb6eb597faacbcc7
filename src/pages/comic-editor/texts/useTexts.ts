import { computed, ref } from 'vue'
import type { ComicTextLayer, LayerPosition } from '@/api/records/comics'
import type { Id } from '@/api/records/reply'
import { isSameId } from '@/api/replies'
import { useNewestRequest } from '@/composables/useNewestRequest'
import { showConfirm } from '@/shell/dialogs'
import { callComicAction } from '../calls/comic-action'
import { reloadAfterChange } from '../calls/reload-after-change'
import { maxTextLength, newLayer } from './text-layer'
import { useLayerSaving } from './useLayerSaving'
import { isRewritten, type ChangedLayer } from './useLayers'

type Editor = Parameters<typeof useLayerSaving>[0]

/**
 * The texts and bubbles of a page: adds, edits, moves and deletes them, and opens the panel in which the user does
 * that.
 */
export function useTexts(editor: Editor) {
  const { projectId, pages, layers, showEditorMessage } = editor
  const layerSaving = useLayerSaving(editor)

  const showTextLayerPanel = ref(false)
  /**
   * The text or speech bubble that is open in the panel. If undefined, the panel lists all texts and bubbles of the
   * page.
   */
  const editingLayerId = ref<Id>()
  const closingLayerPanel = ref(false)
  const addingLayer = ref(false)
  const deletingLayer = ref<Id>()
  /** The number of texts and bubbles that the user has dragged and that are still being saved. */
  const movesInProgress = ref(0)

  const ifNewest = useNewestRequest()
  async function reloadLayers() {
    const page = pages.currentPage.value
    if (!page) return
    const body = { project_id: projectId.value, page_id: page.id }
    const showLayers = layers.trackRequest()
    const reply = await ifNewest(callComicAction('list_layers', body))
    if (reply && isSameId(pages.currentPage.value?.id, page.id)) showLayers(reply.layers, page.id)
  }

  function openTextLayerPanel() {
    if (!pages.list.value.length) return showEditorMessage('请先完成一键分镜')
    if (!pages.currentPage.value) return showEditorMessage('请先选择页面')
    editingLayerId.value = undefined
    showTextLayerPanel.value = true
  }
  function openLayer(id: Id) {
    editingLayerId.value = id
    showTextLayerPanel.value = true
  }

  /**
   * Saves all texts. Resolves with false if one of them is too long, or if the texts are already being saved. Texts
   * that the service refuses stay as they were typed.
   */
  async function validateAndSave() {
    if (closingLayerPanel.value) return false
    const isTooLong = (change: ChangedLayer) =>
      isRewritten(change) && change.layer.content.trim().length > maxTextLength
    if ([...layers.changedLayers.values()].some(isTooLong)) {
      showEditorMessage(`文字内容最多 ${maxTextLength} 字`)
      return false
    }
    closingLayerPanel.value = true
    await layerSaving.saveLayers()
    closingLayerPanel.value = false
    return true
  }

  /**
   * Adds or deletes a text or bubble of the open page, and loads the texts of this page again. Do not use it for
   * other pages. Resolves with true if the service has made the change.
   */
  async function changeLayers(action: string, fields: object, isChangeSaved: () => boolean) {
    const page = pages.currentPage.value!
    const request = callComicAction(action, { project_id: projectId.value, ...fields })
    try {
      await reloadAfterChange(request.catch(pages.rethrowAndReloadIfGone), reloadLayers, isChangeSaved)
      layerSaving.markPageOutdated(page.id)
      return true
    } catch (failure) {
      showEditorMessage((failure as Error).message)
      return false
    }
  }

  async function addLayer(type: ComicTextLayer['layer_type']) {
    const page_id = pages.currentPage.value?.id
    if (page_id === undefined || addingLayer.value) return
    addingLayer.value = true
    const count = layers.currentLayers.value.length
    // Without a `layer_id`, `save_layer` creates a new text or bubble.
    const fields = { page_id, ...newLayer(type, layers.currentLayers.value), skip_bubble_png: true }
    if (await changeLayers('save_layer', fields, () => layers.currentLayers.value.length > count))
      showEditorMessage('图层已添加')
    addingLayer.value = false
  }

  async function deleteLayer(id: Id) {
    if (!(await showConfirm('确定要删除该图层吗？删除后不可恢复。'))) return
    deletingLayer.value = id
    const isDeleted = await changeLayers('delete_layer', { layer_id: id }, () => !layers.findLayer(id))
    if (isDeleted && `${editingLayerId.value}` === `${id}`) editingLayerId.value = undefined
    deletingLayer.value = undefined
  }

  return {
    ...layerSaving,
    showTextLayerPanel,
    editingLayerId,
    closingLayerPanel,
    addingLayer,
    deletingLayer,
    movesInProgress,
    openTextLayerPanel,
    openLayer,
    addLayer,
    deleteLayer,
    async saveAndShowList() {
      if (await validateAndSave()) editingLayerId.value = undefined
    },
    /**
     * The first tap on Back waits until the texts are saved. A second one closes the panel at once, and the saving
     * continues.
     */
    async closeTextLayerPanel() {
      if (closingLayerPanel.value || (await validateAndSave())) showTextLayerPanel.value = false
    },
    async moveLayer(id: Id, position: LayerPosition) {
      movesInProgress.value++
      layerSaving.changeLayer(id, { position_json: position })
      await Promise.all([layerSaving.savePosition(id), new Promise((done) => setTimeout(done, 300))])
      await reloadLayers().catch(() => {})
      movesInProgress.value--
    },
    /** Shown while the editor waits for the service, otherwise empty. */
    busyText: computed(() => {
      if (addingLayer.value) return '添加文字图层中...'
      if (deletingLayer.value !== undefined) return '加载中...'
      return closingLayerPanel.value ? '保存中…' : ''
    }),
  }
}
