import { computed, shallowReactive, shallowRef } from 'vue'
import type { ComicTextLayer } from '@/api/records/comics'
import type { Id } from '@/api/records/reply'
import { listOrEmpty } from '@/api/replies'
import { recentChanges } from '../calls/recent-changes'
import { normalizeLayer, type TextLayer } from './text-layer'

const editable = ['content', 'shape_json', 'style_json', 'position_json'] as const
type Field = (typeof editable)[number]
export type LayerChanges = Partial<Pick<TextLayer, Field>>

/** A layer as its author has it, and as the service knows it. */
export interface ChangedLayer {
  page_id: Id
  layer: TextLayer
  known: TextLayer
  /** The text that the service did not want. */
  refused?: string
}

const changesSince = (before: TextLayer, layer: TextLayer) =>
  editable.filter((field) => JSON.stringify(layer[field]) !== JSON.stringify(before[field]))

/** The service's picture of a bubble shows its shape and its colours, not its words. */
const isPictured = (field: string) => field === 'shape_json' || field === 'style_json'

/** Whether the service has to hear of it: spaces around a text are no change. */
export const differs = ({ layer, known }: ChangedLayer) =>
  changesSince(known, layer).some(
    (field) => field !== 'content' || layer.content.trim() !== known.content.trim(),
  )
export const isRewritten = ({ layer, known }: ChangedLayer) => layer.content !== known.content
export const looksDifferent = ({ layer, known }: ChangedLayer) => changesSince(known, layer).some(isPictured)

/** The texts and bubbles of the open page. What their author has changed stands until the service has taken it. */
export function useLayers() {
  const stored = shallowRef<TextLayer[]>([])
  /** By id, and of all pages. */
  const changed = shallowReactive(new Map<string, ChangedLayer>())
  const list = computed(() => stored.value.map((layer) => changed.get(`${layer.id}`)?.layer ?? layer))
  const layerOf = (id: Id | undefined) => list.value.find((layer) => `${layer.id}` === `${id}`)

  const taken = recentChanges<TextLayer>()
  /** Requests that tell of them, counted: the last one, and the last one whose answer shows. */
  let asked = 0
  let shown = 0

  function keep(page_id: Id, known: TextLayer, changes: LayerChanges) {
    const layer = { ...known, ...changes }
    const fields = changesSince(known, layer)
    if (fields.some(isPictured)) layer.bubble_png = ''
    const { refused } = changed.get(`${known.id}`) ?? {}
    if (fields.length) changed.set(`${known.id}`, { page_id, layer, known, refused })
    else changed.delete(`${known.id}`)
  }

  /** The service has told anew how a layer is there. What was changed since `before` stays as its author has it. */
  function learn(known: TextLayer, before?: TextLayer) {
    const change = changed.get(`${known.id}`)
    if (!change) return
    const fields = changesSince(before ?? change.known, change.layer)
    keep(change.page_id, known, Object.fromEntries(fields.map((field) => [field, change.layer[field]])))
  }

  function store(rows: TextLayer[]) {
    stored.value = rows
    rows.forEach((row) => learn(row))
  }

  /** An answer without a list says nothing about what was deleted elsewhere. */
  function showLayers(rows: unknown, page: Id, bringUpToDate: (row: TextLayer) => TextLayer) {
    const found = listOrEmpty<ComicTextLayer>(rows).map(normalizeLayer).map(bringUpToDate)
    const ids = new Set(found.map(({ id }) => `${id}`))
    for (const [id, { page_id }] of changed)
      if (Array.isArray(rows) && `${page_id}` === `${page}` && !ids.has(id)) changed.delete(id)
    store(found)
  }

  return {
    list,
    changed: changed as Map<string, ChangedLayer>,
    layerOf,
    /** For a request that tells of them: gives what shows its answer, unless that to a later one shows already. */
    trackRequest() {
      const own = ++asked
      const bringUpToDate = taken.trackRequest()
      return (rows: unknown, page: Id) => {
        if (own < shown) return
        shown = own
        showLayers(rows, page, bringUpToDate)
      }
    },
    clear: () => store([]),
    learn,
    changeLayer(id: Id, page_id: Id, changes: LayerChanges) {
      const layer = layerOf(id)
      if (layer) keep(page_id, changed.get(`${id}`)?.known ?? layer, { ...pickEditable(layer), ...changes })
    },
    /** The service has taken a layer as it was `sent`. */
    settleLayer(known: TextLayer, sent: TextLayer) {
      taken.note(known.id, known)
      learn(known, sent)
      stored.value = stored.value.map((layer) => (`${layer.id}` === `${known.id}` ? known : layer))
    },
    noteRefusal(id: Id, refused: string) {
      const change = changed.get(`${id}`)
      if (change) changed.set(`${id}`, { ...change, refused })
    },
    /** What was changed on a page that is gone has gone with it. */
    forgetOtherPages(pages: readonly { id: Id }[]) {
      const ids = new Set(pages.map(({ id }) => `${id}`))
      for (const [id, { page_id }] of changed) if (!ids.has(`${page_id}`)) changed.delete(id)
    },
    /** Of what can never be saved only the text stays, so that it can be copied. */
    keepText(id: Id) {
      const change = changed.get(`${id}`)
      if (change) keep(change.page_id, change.known, { content: change.layer.content })
    },
    /** For what the service has done to all of them. */
    changeAll: (change: (layer: TextLayer) => TextLayer) => store(stored.value.map(change)),
  }
}

const pickEditable = ({ content, shape_json, style_json, position_json }: TextLayer) => ({
  content,
  shape_json,
  style_json,
  position_json,
})

export type Layers = ReturnType<typeof useLayers>
