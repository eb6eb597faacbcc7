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
  differs,
  isRewritten,
  looksDifferent,
  type ChangedLayer,
  type LayerChanges,
  type Layers,
} from './useLayers'

interface Editor {
  /** Of the chapter: what is kept on the device belongs to it. */
  comicKey: string
  projectId: Ref<Id | undefined>
  pages: Pages
  layers: Layers
  pendingSaves: Pick<PendingSaves, 'register'>
  showMessage: (text: string) => void
}

/** Brings to the service what its author has changed in texts and bubbles. */
export function useLayerSaving({ comicKey, projectId, pages, layers, pendingSaves, showMessage }: Editor) {
  const { changed } = layers
  const unsaved = useUnsavedBackup('comic_texts', comicKey, () => (changed.size ? [...changed] : null))
  /** By id: not saved on an earlier visit. */
  const kept = new Map(unsaved.read())
  kept.forEach((change, id) => changed.set(id, change))
  unsaved.start()
  watch(pages.list, (rows) => rows.length && layers.forgetOtherPages(rows), { flush: 'sync' })

  /** The merged page does not show it yet. */
  const outdatePage = (id: Id) =>
    pages.setPageFields(id, { image_url: '', raw_image_url: '', merge_status: 0 })

  const isWanted = useStillWanted()
  /** What its author has written elsewhere since then gives way only with their yes. */
  async function catchUp({ page_id, layer, known }: ChangedLayer) {
    const body = { project_id: projectId.value, page_id }
    const reply = await callComicAction('list_layers', body).catch((failure) => {
      showMessage(failure.message)
      throw failure
    })
    const row = listOrEmpty<ComicTextLayer>(reply?.layers).find(({ id }) => isSameId(id, layer.id))
    kept.delete(`${layer.id}`)
    if (!row) return
    const now = normalizeLayer(row)
    const isNew = layer.content !== known.content && ![known.content, layer.content].includes(now.content)
    const question = `这里的文字已改为「${now.content}」。上次未保存的「${layer.content}」，是否恢复？`
    const comesBack =
      !isNew || (await showConfirm(question, { confirmText: '恢复', closesOnOutsideTap: false, isWanted }))
    layers.learn(now, comesBack ? undefined : layer)
  }

  async function save({ id, isStyled }: { id: Id; isStyled: boolean }) {
    const found = changed.get(`${id}`)
    if (found && kept.has(`${id}`)) await catchUp(found)
    const change = changed.get(`${id}`)
    if (!change || !differs(change)) return
    const { layer: sent, page_id } = change
    try {
      const request = requestFor(projectId.value, change, isStyled)
      const reply = await callComicAction('save_layer', request)
      const told =
        reply?.layer ?? (reply?.shape_json || reply?.style_json || reply?.position_json ? reply : {})
      const picture = reply?.bubble_png ? { bubble_png: reply.bubble_png } : {}
      const known = { ...sent, ...request.extra_json, ...told, ...picture, id: sent.id }
      layers.settleLayer(normalizeLayer(known), sent)
      outdatePage(page_id)
      // The page may be closed by now, and nobody else would take it off the device.
      unsaved.store()
    } catch (failure) {
      const isRefused = reportViolation(failure, sent.content)
      if (!isRefused) showMessage((failure as Error).message)
      if (isForbiddenOrGone(failure as ApiError)) layers.keepText(id)
      if (isRefused || isForbiddenOrGone(failure as ApiError)) layers.noteRefusal(id, sent.content)
    }
  }
  const late = useDebouncedSaving(250, save)
  const saveLater = (id: Id, isStyled = false) =>
    late.saveLater(id, { id, isStyled: isStyled || Boolean(late.unsaved.get(`${id}`)?.isStyled) })

  /** Whatever the service does not have yet, of all pages. */
  async function send(isWanted: (change: ChangedLayer) => boolean) {
    for (const [id, change] of changed) if (differs(change) && isWanted(change)) saveLater(id)
    await late.saveNow()
  }
  const saveTexts = () => send(() => true)
  /** By itself: what was refused is not told again and again. */
  const saveRest = () => send(({ refused, layer }) => refused !== layer.content)
  pendingSaves.register(saveRest, () => ![...changed.values()].some(differs))
  onHide(() => void saveRest())

  const autoSyncBubbleStyles = ref(true)
  /** As it was changed last. */
  let bubble: TextLayer
  async function syncStyles() {
    if (!autoSyncBubbleStyles.value) return
    const { style_json, shape_json } = bubble
    const body = { project_id: projectId.value, style_json, shape_type: shape_json.type }
    try {
      await callComicAction('sync_bubble_styles', body)
    } catch {
      // The bubble itself has its style; the others take it with the next change.
      return
    }
    layers.changeAll((layer) => (layer.layer_type === 'bubble' ? dressedLike(layer, bubble) : layer))
    if (pages.currentPage.value) outdatePage(pages.currentPage.value.id)
  }
  const { start: syncLater } = useTimeoutFn(syncStyles, 600, { immediate: false })

  return {
    saveTexts,
    outdatePage,
    autoSyncBubbleStyles,
    /** On the screen only: a text goes to the service when the panel closes. */
    changeLayer(id: Id, changes: LayerChanges) {
      const page = pages.currentPage.value
      if (page) layers.changeLayer(id, page.id, changes)
    },
    /** After a change of its style. The other bubbles take it over, if their author wants that. */
    saveStyle(id: Id) {
      saveLater(id, true)
      const layer = layers.layerOf(id)
      if (layer?.layer_type !== 'bubble' || !autoSyncBubbleStyles.value) return
      bubble = layer
      syncLater()
    },
    async savePlace(id: Id) {
      saveLater(id)
      await late.saveNow()
    },
  }
}

/** Each keeps its own tail. The service's picture still shows the former style. */
function dressedLike(layer: TextLayer, { id, style_json, shape_json }: TextLayer): TextLayer {
  if (`${layer.id}` === `${id}`) return layer
  const shape = { ...layer.shape_json, type: shape_json.type }
  return { ...layer, style_json, shape_json: shape, bubble_png: '' }
}

function requestFor(project_id: Id | undefined, change: ChangedLayer, isStyled: boolean) {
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
    skip_bubble_png: !isStyled && !looksDifferent(change),
    extra_json: { auto_generated: !isRewritten(change) && Boolean(layer.auto_generated) },
  }
}
