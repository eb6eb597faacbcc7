import { computed, shallowReactive, shallowRef } from 'vue'
import type { ComicTextLayer } from '@/api/records/comics'
import type { Id } from '@/api/records/reply'
import { listOrEmpty } from '@/api/replies'
import { recentChanges } from '../calls/recent-changes'
import { normalizeLayer, type TextLayer } from './text-layer'

const editableFields = ['content', 'shape_json', 'style_json', 'position_json'] as const
type Field = (typeof editableFields)[number]
export type LayerChanges = Partial<Pick<TextLayer, Field>>

/**
 * A layer (a text or speech bubble) with unsaved changes. It is stored on the device, so its fields must keep their
 * names.
 */
export interface ChangedLayer {
  page_id: Id
  layer: TextLayer
  /** The text or bubble as the service has stored it. */
  known: TextLayer
  /** The text that the service has refused. Automatic saving skips this text until the user changes it. */
  refused?: string
}

const changedFields = (before: TextLayer, layer: TextLayer) =>
  editableFields.filter((field) => JSON.stringify(layer[field]) !== JSON.stringify(before[field]))

/**
 * Whether a change of this field also changes `bubble_png`, the picture that the service draws of a bubble without
 * its text.
 */
const isDrawnByService = (field: string) => field === 'shape_json' || field === 'style_json'

/** Whether the text or bubble has to be saved. Spaces before and after its text do not count. */
export const isUnsaved = ({ layer, known }: ChangedLayer) =>
  changedFields(known, layer).some(
    (field) => field !== 'content' || layer.content.trim() !== known.content.trim(),
  )
export const isRewritten = ({ layer, known }: ChangedLayer) => layer.content !== known.content
export const isRestyled = ({ layer, known }: ChangedLayer) =>
  changedFields(known, layer).some(isDrawnByService)

/** The texts and bubbles of the open page. The user's changes are shown before the service has saved them. */
export function useLayers() {
  const storedLayers = shallowRef<TextLayer[]>([])
  /** The texts and bubbles with unsaved changes, on all pages, by their id. */
  const changedLayers = shallowReactive(new Map<string, ChangedLayer>())
  const currentLayers = computed(() =>
    storedLayers.value.map((layer) => changedLayers.get(`${layer.id}`)?.layer ?? layer),
  )
  const findLayer = (id: Id | undefined) => currentLayers.value.find((layer) => `${layer.id}` === `${id}`)

  const savedChanges = recentChanges<TextLayer>()
  /**
   * Requests for the texts and bubbles of a page are numbered, so that the reply to an older request does not replace
   * a newer list.
   */
  let lastRequest = 0
  let lastShownRequest = 0

  function setChange(page_id: Id, known: TextLayer, changes: LayerChanges) {
    const layer = { ...known, ...changes }
    const fields = changedFields(known, layer)
    if (fields.some(isDrawnByService)) layer.bubble_png = ''
    const { refused } = changedLayers.get(`${known.id}`) ?? {}
    if (fields.length) changedLayers.set(`${known.id}`, { page_id, layer, known, refused })
    else changedLayers.delete(`${known.id}`)
  }

  /**
   * Call this when the service returns a newer version (`known`) of a text or bubble. Fields that the user has
   * changed since the version `before` keep the user's values. By default, `before` is the previous version from the
   * service.
   */
  function rebaseChange(known: TextLayer, before?: TextLayer) {
    const change = changedLayers.get(`${known.id}`)
    if (!change) return
    const fields = changedFields(before ?? change.known, change.layer)
    setChange(change.page_id, known, Object.fromEntries(fields.map((field) => [field, change.layer[field]])))
  }

  function setStoredLayers(rows: TextLayer[]) {
    storedLayers.value = rows
    rows.forEach((row) => rebaseChange(row))
  }

  /**
   * The service may remove spaces and line breaks around a text. They stay on the screen, because the user may go on
   * typing after them.
   */
  function keepOuterSpaces(row: TextLayer) {
    const shown = storedLayers.value.find(({ id }) => `${id}` === `${row.id}`)
    return shown?.content.trim() === row.content.trim() ? { ...row, content: shown.content } : row
  }

  /**
   * Shows the texts and bubbles that the service has returned for a page. If one is missing, it was deleted, perhaps
   * on another device, so its unsaved changes are dropped.
   */
  function showLayers(rows: unknown, page: Id, applyNewerChanges: (row: TextLayer) => TextLayer) {
    const loadedLayers = listOrEmpty<ComicTextLayer>(rows)
      .map(normalizeLayer)
      .map(applyNewerChanges)
      .map(keepOuterSpaces)
    const ids = new Set(loadedLayers.map(({ id }) => `${id}`))
    for (const [id, { page_id }] of changedLayers)
      if (Array.isArray(rows) && `${page_id}` === `${page}` && !ids.has(id)) changedLayers.delete(id)
    setStoredLayers(loadedLayers)
  }

  return {
    currentLayers,
    changedLayers: changedLayers as Map<string, ChangedLayer>,
    findLayer,
    /**
     * Call this when you send a request for the texts and bubbles of a page, and call the returned function with the
     * reply. It shows the texts and bubbles, unless the reply to a newer request is shown already.
     */
    trackRequest() {
      const thisRequest = ++lastRequest
      const applyNewerChanges = savedChanges.trackRequest()
      return (rows: unknown, page: Id) => {
        if (thisRequest < lastShownRequest) return
        lastShownRequest = thisRequest
        showLayers(rows, page, applyNewerChanges)
      }
    },
    clear: () => setStoredLayers([]),
    rebaseChange,
    changeLayer(id: Id, page_id: Id, changes: LayerChanges) {
      const layer = findLayer(id)
      if (layer)
        setChange(page_id, changedLayers.get(`${id}`)?.known ?? layer, { ...pickEditable(layer), ...changes })
    },
    /**
     * Call this when the service has saved a text or bubble. `sent` is the version that was sent. Changes that the
     * user has made since then stay unsaved.
     */
    markSaved(known: TextLayer, sent: TextLayer) {
      savedChanges.add(known.id, known)
      rebaseChange(known, sent)
      storedLayers.value = storedLayers.value.map((layer) =>
        `${layer.id}` === `${known.id}` ? known : layer,
      )
    },
    markRefused(id: Id, refused: string) {
      const change = changedLayers.get(`${id}`)
      if (change) changedLayers.set(`${id}`, { ...change, refused })
    },
    /** `pages` are those that still exist. Unsaved changes on all other pages are dropped. */
    dropDeletedPages(pages: readonly { id: Id }[]) {
      const ids = new Set(pages.map(({ id }) => `${id}`))
      for (const [id, { page_id }] of changedLayers) if (!ids.has(`${page_id}`)) changedLayers.delete(id)
    },
    /**
     * Call this when a text or bubble can no longer be saved, for example because it was deleted. Undoes the user's
     * changes except the text, which the user may want to copy.
     */
    keepOnlyText(id: Id) {
      const change = changedLayers.get(`${id}`)
      if (change) setChange(change.page_id, change.known, { content: change.layer.content })
    },
    /** Call this after the service has changed the style of all bubbles. `change` repeats this on the screen. */
    updateAllStyles(change: (layer: TextLayer) => TextLayer) {
      const layers = storedLayers.value.map(change)
      for (const { id, style_json, shape_json, bubble_png } of layers)
        savedChanges.add(id, { style_json, shape_json, bubble_png })
      setStoredLayers(layers)
    },
  }
}

const pickEditable = ({ content, shape_json, style_json, position_json }: TextLayer) => ({
  content,
  shape_json,
  style_json,
  position_json,
})

export type Layers = ReturnType<typeof useLayers>
