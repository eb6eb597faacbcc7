import type { Table } from '../core/rows.ts'
import type { ChapterRunRow, MeetingRow, WorldChapterTextRow, WorldDraftRow } from './rows.ts'
import { seedWorldRelations } from './seed/relations.ts'
import { seedResidents } from './seed/residents.ts'
import { seedWorldStories } from './seed/stories.ts'
import { seedWorldChapters } from './seed/world-chapters.ts'
import { seedWorlds } from './seed/worlds.ts'

export function worldTables() {
  const residents = seedResidents()
  const worlds = seedWorlds()
  const worldStories = seedWorldStories(worlds)
  return {
    worlds,
    worldStories,
    worldChapters: seedWorldChapters(worldStories),
    /** By chapter, from the moment when somebody opens it. */
    worldChapterTexts: {} as Record<string, WorldChapterTextRow>,
    chapterRuns: {} as Table<ChapterRunRow>,
    residents,
    worldRelations: seedWorldRelations(residents, worldStories),
    /** What users like and keep, as `user:world`. */
    likedWorlds: {} as Record<string, boolean>,
    keptWorlds: {} as Record<string, boolean>,
    /** The same of their stories. */
    likedStories: {} as Record<string, boolean>,
    keptStories: {} as Record<string, boolean>,
    worldDrafts: {} as Table<WorldDraftRow>,
    /** Of all covers that were drawn anew. */
    coverTurn: 0,
    meetings: {} as Table<MeetingRow>,
    /** After how many looks a meeting is over. */
    meetingPolls: 2,
    /** Why none can be held at the moment. */
    meetingFailure: '',
    /** Of all drafts: ids are never given twice. */
    continentCount: 0,
    /** How often a name or an introduction of a place was written. */
    placeTurn: 0,
    /** What no text that others may read can hold, and why; of risky words no more is told. */
    refusedWords: { 血祭: '包含血腥暴力内容', 赌坊: '包含赌博内容' } as Record<string, string>,
    riskyWords: ['炸药配方'],
  }
}
