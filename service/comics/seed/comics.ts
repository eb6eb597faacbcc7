import { rowsOf, tableOf, type Table } from '../../core/rows.ts'
import type { WorldChapterRow, WorldStoryRow } from '../../worlds/rows.ts'
import type { ComicLayerRow, ComicPageRow, ComicProjectRow, ComicSceneRow, ComicShotRow } from '../rows.ts'
import { addStoryboard, type Plan } from '../storyboard.ts'

interface Chapters {
  worldChapters: Table<WorldChapterRow>
  worldStories: Table<WorldStoryRow>
}

export const newProject = (source: ComicProjectRow['source'], chapter_id: number, title: string) => ({
  source,
  chapter_id,
  title,
  style_key: 'korean_webtoon',
  context_note: '',
  is_locked: 0 as const,
  publish_status: '' as const,
  price: 0,
})

export const published = { is_locked: 1, publish_status: 'published' } as const

/**
 * Example comics: one that was only begun, one that can be published, and one that is published and costs credits.
 */
const comics: (Omit<Plan, 'cast'> & { chapter: number; state?: Partial<ComicProjectRow> })[] = [
  { chapter: 1, pageCount: 3, drawnPageCount: 1 },
  { chapter: 2, pageCount: 3, drawnPageCount: 3, isFinished: true },
  { chapter: 3, pageCount: 20, drawnPageCount: 20, isFinished: true, state: { ...published, price: 1000 } },
]

export function seedComics({ worldChapters, worldStories }: Chapters) {
  const projects = comics.map(({ chapter, state }, index): ComicProjectRow => ({
    id: index + 1,
    ...newProject('worldview', chapter, worldChapters[chapter].title),
    ...state,
  }))
  const tables = {
    comicProjects: tableOf(projects),
    comicPages: {} as Table<ComicPageRow>,
    comicShots: {} as Table<ComicShotRow>,
    comicScenes: {} as Table<ComicSceneRow>,
    comicLayers: {} as Table<ComicLayerRow>,
  }
  rowsOf(tables.comicProjects).forEach((project, index) => {
    const { main_character_ids, supporting_character_ids } =
      worldStories[worldChapters[project.chapter_id].story_id]
    const cast = [...main_character_ids, ...supporting_character_ids]
    addStoryboard(tables, project, { ...comics[index], cast })
  })
  return tables
}
