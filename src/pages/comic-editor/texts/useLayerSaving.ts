import { useTimeoutFn } from '@vueuse/core'
import { ref, watch, type Ref } from 'vue'
import { isForbiddenOrGone } from '@/api/outcomes'
import type { ComicTextLayer } from '@/api/records/comics'
import type { ApiError, Id } from '@/api/records/reply'
import { isSameId, listOrEmpty } from '@/api/replies'
import { useDebouncedSaving } from '@/composables/useDebouncedSaving'
import { useStillWanted } from '@/composables/useStillWanted'
import { useUnsavedBackup } from '@/composables/useUnsavedBackup'
import { onHide } from '@/platform/page-hooks'
import { showConfirm } from '@/shell/dialogs'
import { callComicAction } from '../calls/comic-action'
import { reportViolation } from '../calls/report-violation'
import type { PendingSaves } from '../frame/usePendingSaves'
import type { Pages } from '../page-list/usePages'
import { normalizeLayer, type TextLayer } from './text-layer'
import {
  isUnsaved,
  isRewritten,
  isRestyled,
  type ChangedLayer,
  type LayerChanges,
  type Layers,
} from './useLayers'

interface Editor {
  /** Identifies the chapter. Texts that could not be saved are stored on the device under this key. */
  comicKey: string
  projectId: Ref<Id | undefined>
  pages: Pages
  layers: Layers
  pendingSaves: Pick<PendingSaves, 'register'>
  showEditorMessage: (text: string) => void
}

/**
 * Saves the changes of texts and bubbles. Changes that cannot be saved are stored on the device until the next visit.
 */
export function useLayerSaving({
  comicKey,
  projectId,
  pages,
  layers,
  pendingSaves,
  showEditorMessage,
}: Editor) {
  const { changedLayers } = layers
  const backup = useUnsavedBackup('comic_texts', comicKey, () =>
    changedLayers.size ? [...changedLayers] : null,
  )
  /** Unsaved changes from an earlier visit, by the id of the text or bubble that was changed. */
  const restoredChanges = new Map(backup.read())
  restoredChanges.forEach((change, id) => changedLayers.set(id, change))
  backup.start()
  watch(pages.list, (rows) => rows.length && layers.dropDeletedPages(rows), { flush: 'sync' })

  /**
   * Removes the image into which the service has merged the page's pictures and texts, because it does not show the
   * changed text.
   */
  const markPageOutdated = (id: Id) =>
    pages.setPageFields(id, { image_url: '', raw_image_url: '', merge_status: 0 })

  const isWanted = useStillWanted()
  /**
   * Loads the newest version of a text or bubble, and applies the change that could not be saved on an earlier visit.
   * If the text was rewritten on another device meanwhile, the user decides which text to keep.
   */
  async function mergeRestoredChange({ page_id, layer, known }: ChangedLayer) {
    const body = { project_id: projectId.value, page_id }
    const reply = await callComicAction('list_layers', body).catch((failure) => {
      showEditorMessage(failure.message)
      throw failure
    })
    const row = listOrEmpty<ComicTextLayer>(reply?.layers).find(({ id }) => isSameId(id, layer.id))
    restoredChanges.delete(`${layer.id}`)
    if (!row) return
    const currentLayer = normalizeLayer(row)
    const isRewrittenElsewhere =
      layer.content !== known.content && ![known.content, layer.content].includes(currentLayer.content)
    const question = `这里的文字已改为「${currentLayer.content}」。上次未保存的「${layer.content}」，是否恢复？`
    const isRestored =
      !isRewrittenElsewhere ||
      (await showConfirm(question, { confirmText: '恢复', closesOnOutsideTap: false, isWanted }))
    layers.rebaseChange(currentLayer, isRestored ? undefined : layer)
  }

  async function save({ id, needsNewPicture }: { id: Id; needsNewPicture: boolean }) {
    const restoredChange = changedLayers.get(`${id}`)
    if (restoredChange && restoredChanges.has(`${id}`)) await mergeRestoredChange(restoredChange)
    const change = changedLayers.get(`${id}`)
    if (!change || !isUnsaved(change)) return
    const { layer: sentLayer, page_id } = change
    try {
      const request = saveRequest(projectId.value, change, needsNewPicture)
      const reply = await callComicAction('save_layer', request)
      const returnedFields =
        reply?.layer ?? (reply?.shape_json || reply?.style_json || reply?.position_json ? reply : {})
      const picture = reply?.bubble_png ? { bubble_png: reply.bubble_png } : {}
      const savedLayer = {
        ...sentLayer,
        ...request.extra_json,
        ...returnedFields,
        ...picture,
        id: sentLayer.id,
      }
      layers.markSaved(normalizeLayer(savedLayer), sentLayer)
      markPageOutdated(page_id)
      // Update the backup of unsaved texts on the device, which still contains the text that was just saved. If the
      // page is closed by now, nothing else updates the backup.
      backup.store()
    } catch (failure) {
      const isRefused = reportViolation(failure, sentLayer.content)
      if (!isRefused) showEditorMessage((failure as Error).message)
      if (isForbiddenOrGone(failure as ApiError)) layers.keepOnlyText(id)
      if (isRefused || isForbiddenOrGone(failure as ApiError)) layers.markRefused(id, sentLayer.content)
    }
  }
  const debouncedSaving = useDebouncedSaving(250, save)
  const saveLater = (id: Id, needsNewPicture = false) =>
    debouncedSaving.saveLater(id, {
      id,
      needsNewPicture:
        needsNewPicture || Boolean(debouncedSaving.unsavedChanges.get(`${id}`)?.needsNewPicture),
    })

  /** Saves the unsaved texts and bubbles for which `isIncluded` returns true, on all pages of the chapter. */
  async function saveMatching(isIncluded: (change: ChangedLayer) => boolean) {
    for (const [id, change] of changedLayers) if (isUnsaved(change) && isIncluded(change)) saveLater(id)
    await debouncedSaving.saveNow()
  }
  const saveLayers = () => saveMatching(() => true)
  /**
   * Used when changes are saved automatically. Texts that the service has refused are left out, because each attempt
   * would show the refusal again.
   */
  const saveExceptRefused = () => saveMatching(({ refused, layer }) => refused !== layer.content)
  pendingSaves.register(saveExceptRefused, () => ![...changedLayers.values()].some(isUnsaved))
  onHide(() => void saveExceptRefused())

  const autoSyncBubbleStyles = ref(true)
  /** The bubble whose style was changed last. The other bubbles take over its style. */
  let restyledBubble: TextLayer
  async function syncStyles() {
    if (!autoSyncBubbleStyles.value) return
    const { style_json, shape_json } = restyledBubble
    const body = { project_id: projectId.value, style_json, shape_type: shape_json.type }
    try {
      await callComicAction('sync_bubble_styles', body)
    } catch {
      // The service could not change the style of the other bubbles, so they keep their old style on the screen, too.
      // The bubble that the user has restyled is saved separately.
      return
    }
    layers.updateAllStyles((layer) =>
      layer.layer_type === 'bubble' ? withStyleOf(layer, restyledBubble) : layer,
    )
    if (pages.currentPage.value) markPageOutdated(pages.currentPage.value.id)
  }
  const { start: syncLater } = useTimeoutFn(syncStyles, 600, { immediate: false })

  return {
    saveLayers,
    markPageOutdated,
    autoSyncBubbleStyles,
    /**
     * Changes a text or bubble on the screen. The change is saved by `saveAndSyncStyle` or `savePosition`, or at the
     * latest when the user closes the panel or leaves the page.
     */
    changeLayer(id: Id, changes: LayerChanges) {
      const page = pages.currentPage.value
      if (page) layers.changeLayer(id, page.id, changes)
    },
    /**
     * Saves a text or bubble whose style has changed. If it is a bubble and 自动同步所有气泡样式 is ticked, the other bubbles
     * take over its style.
     */
    saveAndSyncStyle(id: Id) {
      saveLater(id, true)
      const layer = layers.findLayer(id)
      if (layer?.layer_type !== 'bubble' || !autoSyncBubbleStyles.value) return
      restyledBubble = layer
      syncLater()
    },
    async savePosition(id: Id) {
      saveLater(id)
      await debouncedSaving.saveNow()
    },
  }
}

/**
 * Gives `layer` the style and shape of the bubble that the user has changed. The tail of `layer` keeps its direction.
 * `bubble_png` is emptied, because this picture still shows the old style.
 */
function withStyleOf(layer: TextLayer, { id, style_json, shape_json }: TextLayer): TextLayer {
  if (`${layer.id}` === `${id}`) return layer
  const shape = { ...layer.shape_json, type: shape_json.type }
  return { ...layer, style_json, shape_json: shape, bubble_png: '' }
}

function saveRequest(project_id: Id | undefined, change: ChangedLayer, needsNewPicture: boolean) {
  const { layer, page_id } = change
  const { layer_type, layer_name, content, speaker, shape_json, style_json, position_json, z_index } = layer
  return {
    project_id,
    page_id,
    layer_id: layer.id,
    shot_id: layer.shot_id || 0,
    layer_type,
    layer_name,
    content,
    speaker,
    shape_json,
    style_json,
    position_json,
    z_index,
    skip_bubble_png: !needsNewPicture && !isRestyled(change),
    extra_json: { auto_generated: !isRewritten(change) && Boolean(layer.auto_generated) },
  }
}
