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
    /** The texts of chapters, by chapter id. Each one is created when the chapter is first opened. */
    worldChapterTexts: {} as Record<string, WorldChapterTextRow>,
    chapterRuns: {} as Table<ChapterRunRow>,
    residents,
    worldRelations: seedWorldRelations(residents, worldStories),
    /** Likes and favorites (`kept`) of worlds. The keys are `user:world`, such as `1:5`. */
    likedWorlds: {} as Record<string, boolean>,
    keptWorlds: {} as Record<string, boolean>,
    /** Likes and favorites of stories. The keys are `user:story`. */
    likedStories: {} as Record<string, boolean>,
    keptStories: {} as Record<string, boolean>,
    worldDrafts: {} as Table<WorldDraftRow>,
    /** Counts the generated covers of stories, so that the next one is different. */
    coverTurn: 0,
    meetings: {} as Table<MeetingRow>,
    /**
     * How often the service replies that a meeting (a discussion of the characters) is still running, before it ends.
     */
    meetingPolls: 2,
    /** Set by tests: the reason with which each meeting fails. Empty if meetings succeed. */
    meetingFailure: '',
    /** Counts the continents of all drafts, so that each one gets its own id. */
    continentCount: 0,
    /** Counts the generated names and descriptions of worlds and continents, so that the next one is different. */
    placeTurn: 0,
    /**
     * Words that are forbidden in public texts. The value is the reason, which the user sees when the text is
     * checked.
     */
    refusedWords: { 血祭: '包含血腥暴力内容', 赌坊: '包含赌博内容' } as Record<string, string>,
    /** More forbidden words. If a text is refused because of one of these, the user only sees a general message. */
    riskyWords: ['炸药配方'],
  }
}
