import { ok, Refusal, required, type Call, type Endpoint } from '../../core/call.ts'
import { addRow } from '../../core/rows.ts'
import { layoutOf, layouts } from '../layouts.ts'
import { advanceMerge, discardMergedImage } from '../merging.ts'
import {
  layersOf,
  editableProjectOf,
  pageIn,
  pageRecords,
  pagesOf,
  projectOf,
  shotRecord,
  shotsOf,
} from '../projects.ts'
import type { ComicPageRow } from '../rows.ts'
import { newPage } from '../storyboard.ts'

const shotRecords = (call: Call, page: ComicPageRow) =>
  shotsOf(call.store, page).map((shot) => shotRecord(call, shot))

export const comicPages: Endpoint = {
  list_layouts: () =>
    ok({ items: layouts.map(({ layout_code, name, shot_count }) => ({ layout_code, name, shot_count })) }),

  list_pages: (call) => {
    const project = projectOf(call)
    for (const page of pagesOf(call.store, project)) advanceMerge(call.store, page, project)
    return ok({ pages: pageRecords(call.store, project) })
  },

  select_page: (call) => {
    const project = projectOf(call)
    const page = pageIn(call, project)
    return ok({
      page: pageRecords(call.store, project).find(({ id }) => id === page.id),
      shots: shotRecords(call, page),
      layers: layersOf(call.store, page),
    })
  },

  list_shots: (call) => ok({ shots: shotRecords(call, pageIn(call, projectOf(call))) }),

  create_page: (call) => {
    const { store, body } = call
    const project = editableProjectOf(call)
    if (!pagesOf(store, project).length) throw new Refusal('请先完成一键分镜')
    const page_label = required(body.page_label, '请输入页面名称')
    const { id } = addRow<ComicPageRow>(store.comicPages, newPage(project, 'rows', page_label))
    return ok({ page_id: id })
  },

  delete_page: (call) => {
    const page = pageIn(call, editableProjectOf(call))
    for (const row of [page, ...shotsOf(call.store, page)]) row.project_id = 0
    return ok()
  },

  set_page_layout: (call) => {
    const page = pageIn(call, editableProjectOf(call))
    const layout = layoutOf(call.body.layout_code)
    if (!layout) throw new Refusal('版式不存在')
    const shots = shotsOf(call.store, page).sort((one, other) => one.slot_index - other.slot_index)
    if (layout.shot_count < shots.length)
      throw new Refusal(`新布局只有 ${layout.shot_count} 格，少于当前 ${shots.length} 个镜头`)
    shots.forEach((shot, index) => (shot.slot_index = index))
    Object.assign(page, { layout_code: layout.layout_code, frame_json: null, frame_png: '' })
    discardMergedImage(page)
    return ok()
  },
}
