/*
 * Builds 90 versions of two texts, each tied to a scope such as chapter:1. Ids are given only
 * after both lists are joined, so the chapter gets 1 to 45 and the short story 46 to 90, while
 * generation_no starts again at 1 in each scope.
 */
import { composeProse } from '../../core/prose.ts'
import { tableOf } from '../../core/rows.ts'
import { hoursAgo } from '../../core/times.ts'
import { countWords } from '../../core/words.ts'
import type { GenerationRow, Scope } from '../rows.ts'
import { findingsOf } from './findings.ts'
import { peopleOf } from './novels.ts'

const versionCount = 45

/** The first chapter and a short story have 45 versions each, which fill three pages of the list. */
export const seedGenerations = () =>
  tableOf(
    [
      ...versionsOf('chapter:1', 1, { chapter_intel: findingsOf(peopleOf(1), 1) }),
      ...versionsOf('short:3', 3, {}),
    ].map((version, index): GenerationRow => ({ id: index + 1, ...version })),
  )

function versionsOf(scope: Scope, novel: number, more: Partial<GenerationRow>) {
  return Array.from({ length: versionCount }, (_, index) => {
    // Indexes 4, 13, 22, 31 and 40 fail, so five versions of each text have empty content and a
    // generation_no of 5, 14, 23, 32 or 41.
    const status = index % 9 === 4 ? ('failed' as const) : ('completed' as const)
    const content = status === 'failed' ? '' : composeProse(900, index, peopleOf(novel))
    return {
      scope,
      generation_no: index + 1,
      created_at: hoursAgo((versionCount - index) * 9),
      status,
      content,
      word_count: countWords(content),
      ...more,
    }
  })
}
