import type { ForeshadowIntel } from '../../src/api/records/chapter-intel.ts'
import type { Store } from '../core/call.ts'
import { addRow, rowsOf } from '../core/rows.ts'
import type { ChapterRow } from './rows.ts'

/**
 * Stores the hints at later events (伏笔) that were found in a saved chapter. New hints are added to the novel. Hints
 * that are already known are updated if the story has come back to them.
 */
export function applyForeshadows(store: Store, chapter: ChapterRow, findings: ForeshadowIntel) {
  const { novel_id, chapter_num } = chapter
  const findForeshadow = (name: string) =>
    rowsOf(store.foreshadows).find((row) => row.novel_id === novel_id && row.name === name)

  for (const { name, content } of findings.new ?? [])
    if (!findForeshadow(name))
      addRow(store.foreshadows, {
        novel_id,
        name,
        content,
        progress: '',
        status: 'ongoing',
        appeared_chapter: chapter_num,
        latest_progress_chapter: 0,
        chapter_ids: [chapter.id],
      })

  for (const { name, progress } of findings.progressed ?? []) {
    const row = findForeshadow(name)
    if (row) Object.assign(row, { progress, latest_progress_chapter: chapter_num })
  }
  for (const name of findings.resolved ?? []) {
    const row = findForeshadow(name)
    if (row) row.status = 'resolved'
  }
}
