import { ok, Refusal, type Call, type Endpoint, type Store } from '../../core/call.ts'
import { addRow, rowsOf } from '../../core/rows.ts'
import { novelOf } from '../owned.ts'

const chaptersOf = (store: Store, novel: number) =>
  rowsOf(store.chapters).filter(({ novel_id }) => novel_id === novel)

function statusOf(call: Call, id: unknown) {
  const novel = novelOf(call, id)
  const upgrade = call.store.upgrades[novel.id]
  const total_chapters = chaptersOf(call.store, novel.id).length
  if (!upgrade || !total_chapters) return { needs_upgrade: 0, upgrade_status: 'completed', total_chapters }
  const needs_upgrade = upgrade.upgrade_status === 'completed' ? 0 : 1
  return { needs_upgrade, total_chapters, ...upgrade }
}

/** Creates the timeline of a novel that has none yet: a main plot line with one event for each chapter. */
function writeTimeline(store: Store, novel_id: number) {
  const line = addRow(store.plotLines, {
    novel_id,
    line_type: 'main',
    name: '主线',
    description: '从已有章节中整理出的主线。',
    color: '',
  })
  for (const { id, chapter_num } of chaptersOf(store, novel_id))
    addRow(store.plotEvents, {
      plot_line_id: line.id,
      event_type: 'normal',
      event_title: `第${chapter_num}章的推进`,
      event_description: '',
      chapter_id: id,
      chapter_num,
    })
}

export const timeline: Endpoint = {
  get_upgrade_progress: (call) => {
    const { store, query } = call
    const upgrade = store.upgrades[query.novel_id!]
    const status = statusOf(call, query.novel_id)
    if (upgrade?.upgrade_status === 'processing') {
      upgrade.upgrade_progress = Math.min(100, upgrade.upgrade_progress + store.upgradeStep)
      upgrade.upgraded_chapter_count = Math.floor((status.total_chapters * upgrade.upgrade_progress) / 100)
      if (upgrade.upgrade_progress === 100) {
        upgrade.upgrade_status = 'completed'
        writeTimeline(store, Number(query.novel_id))
      }
    }
    return ok(status)
  },

  start_upgrade: (call) => {
    const { id } = novelOf(call, call.body.novel_id)
    const upgrade = call.store.upgrades[id]
    if (!upgrade) throw new Refusal('该小说无需升级')
    if (upgrade.upgrade_status === 'processing') throw new Refusal('正在升级中，请勿重复点击')
    Object.assign(upgrade, { upgrade_status: 'processing', upgrade_progress: 0, upgraded_chapter_count: 0 })
    return ok(undefined, '升级已开始')
  },
}
