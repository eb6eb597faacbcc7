/*
 * Builds 45 versions of chapter 1 only, numbered from the oldest, 405 hours ago, to the newest, 9
 * hours ago.
 */
import { countWords } from '../chapters.ts'
import { tableOf } from '../rows.ts'
import type { GenerationRow } from '../store.ts'
import { hoursAgo } from '../times.ts'
import { findingsOf } from './findings.ts'
import { peopleOf } from './novels.ts'
import { composeProse } from './prose.ts'

/** Three pages of earlier versions of the first chapter. */
export function seedGenerations() {
  const count = 45
  // Read once, because the prose and the findings of all versions must name the same people.
  const people = peopleOf(1)
  return tableOf(
    Array.from({ length: count }, (_, index): GenerationRow => {
      // One version in nine fails, five in all, beginning with number 5. These have empty content
      // but still carry chapter_intel.
      const status = index % 9 === 4 ? 'failed' : 'completed'
      const content = status === 'failed' ? '' : composeProse(900, index, people)
      return {
        id: index + 1,
        chapter_id: 1,
        generation_no: index + 1,
        created_at: hoursAgo((count - index) * 9),
        status,
        content,
        word_count: countWords(content),
        chapter_intel: findingsOf(people, 1),
      }
    }),
  )
}
