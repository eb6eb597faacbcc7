import { ok, Refusal, type Call, type Endpoint } from '../../core/call.ts'
import { addRow, rowsOf } from '../../core/rows.ts'
import { bubblePicture, newLayer } from '../layers.ts'
import { discardMergedImage } from '../merging.ts'
import { layersOf, editableProjectOf, pageIn, pagesOf, projectOf } from '../projects.ts'
import type { ComicLayerRow, ComicProjectRow } from '../rows.ts'
import { refuseViolation } from '../violations.ts'

function layerIn({ store, body }: Call, project: ComicProjectRow) {
  const layer = store.comicLayers[String(body.layer_id)]
  if (layer?.project_id !== project.id) throw new Refusal('图层不存在或已被删除', 404)
  return layer
}

const fields = [
  'shot_id',
  'layer_type',
  'layer_name',
  'content',
  'speaker',
  'shape_json',
  'style_json',
  'position_json',
  'z_index',
] as const

export const comicLayers: Endpoint = {
  list_layers: (call) => ok({ layers: layersOf(call.store, pageIn(call, projectOf(call))) }),

  save_layer: (call) => {
    const { store, body } = call
    const project = editableProjectOf(call)
    const page = pageIn(call, project)
    const own = { project_id: project.id, page_id: page.id }
    if (String(body.content ?? '').length > 500) throw new Refusal('文字内容最多 500 字')
    refuseViolation(store, [body.content])
    const layer = body.layer_id
      ? layerIn(call, project)
      : addRow<ComicLayerRow>(store.comicLayers, { ...own, ...newLayer })
    for (const field of fields) if (body[field] !== undefined) Object.assign(layer, { [field]: body[field] })
    if (body.extra_json) layer.auto_generated = Boolean(body.extra_json.auto_generated)
    layer.bubble_png = body.skip_bubble_png ? '' : bubblePicture(layer)
    discardMergedImage(page)
    return ok({ layer, bubble_png: layer.bubble_png })
  },

  delete_layer: (call) => {
    const layer = layerIn(call, editableProjectOf(call))
    layer.project_id = 0
    discardMergedImage(call.store.comicPages[layer.page_id])
    return ok()
  },

  sync_bubble_styles: (call) => {
    const { store, body } = call
    const project = editableProjectOf(call)
    for (const layer of rowsOf(store.comicLayers)) {
      if (layer.project_id !== project.id || layer.layer_type !== 'bubble') continue
      layer.style_json = { ...layer.style_json, ...body.style_json }
      if (body.shape_type) layer.shape_json = { ...layer.shape_json, type: String(body.shape_type) }
      layer.bubble_png = bubblePicture(layer)
    }
    pagesOf(store, project).forEach(discardMergedImage)
    return ok()
  },
}
