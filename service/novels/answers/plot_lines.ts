import type { PlotLineKind } from '../../../src/api/records/plot-line.ts'
import { ok, pageOf, Refusal, required, type Call, type Endpoint, type Store } from '../../core/call.ts'
import { addRow, rowsOf } from '../../core/rows.ts'
import { novelOf } from '../owned.ts'
import type { PlotLineRow } from '../rows.ts'

const kinds: PlotLineKind[] = ['main', 'branch', 'romance', 'faction']

function lineOf(call: Call, id: unknown) {
  const line = call.store.plotLines[String(id)]
  if (!line) throw new Refusal('线路不存在或已被删除', 404)
  novelOf(call, line.novel_id)
  return line
}

const eventsOf = (store: Store, line: PlotLineRow) =>
  rowsOf(store.plotEvents).filter(({ plot_line_id }) => plot_line_id === line.id)

export const plotLines: Endpoint = {
  get_plot_lines: (call) => {
    const { id } = novelOf(call, call.query.novel_id)
    const own = rowsOf(call.store.plotLines)
      .filter(({ novel_id }) => novel_id === id)
      .map((line) => ({ ...line, event_count: eventsOf(call.store, line).length }))
    return ok(
      Object.fromEntries(kinds.map((kind) => [kind, own.filter(({ line_type }) => line_type === kind)])),
    )
  },

  get_plot_line_events: (call) => {
    const { store, query } = call
    const line = lineOf(call, query.plot_line_id)
    const { list, has_more } = pageOf(eventsOf(store, line), query, 10)
    const titleOf = (num: number) =>
      rowsOf(store.chapters).find(
        (chapter) => chapter.novel_id === line.novel_id && chapter.chapter_num === num,
      )?.chapter_title
    return ok({
      events: list.map((event) => ({ ...event, chapter_title: titleOf(event.chapter_num) })),
      has_more,
    })
  },

  delete_event: (call) => {
    const event = call.store.plotEvents[call.query.event_id!]
    if (!event) throw new Refusal('事件不存在', 404)
    lineOf(call, event.plot_line_id)
    delete call.store.plotEvents[event.id]
    return ok(undefined, '删除成功')
  },

  create_plot_line: (call) => {
    const { store, body } = call
    const novel = novelOf(call, body.novel_id)
    if (!kinds.includes(body.line_type)) throw new Refusal('线路类型不正确')
    const created = addRow(store.plotLines, {
      novel_id: novel.id,
      line_type: body.line_type,
      name: required(body.name, '请输入线路名称'),
      description: String(body.description ?? ''),
      color: String(body.color ?? ''),
    })
    return ok(created, '创建成功')
  },

  delete_plot_line: (call) => {
    const line = lineOf(call, call.body.plot_line_id)
    for (const event of eventsOf(call.store, line)) delete call.store.plotEvents[event.id]
    delete call.store.plotLines[line.id]
    return ok(undefined, '删除成功')
  },

  recommend_timeline: (call) => {
    const { id } = novelOf(call, call.body.novel_id)
    const own = rowsOf(call.store.plotLines).filter(({ novel_id }) => novel_id === id)
    const reasons = [
      '上一章留下的悬念最需要它来接住。',
      '这条线已有几章没有推进，读者快要忘记了。',
      '与主线正在靠近，适合安排一次交汇。',
    ]
    return ok({
      recommendations: own
        .reverse()
        .slice(0, reasons.length)
        .map(({ id, line_type, name }, index) => ({
          recommended_line: { id, type: line_type, name },
          reason: reasons[index],
        })),
    })
  },
}
