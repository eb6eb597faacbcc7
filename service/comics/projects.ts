/*
 * Finds the comic project, page or shot that a request names and refuses what the user may not
 * use. Ownership is checked through the chapter of a project, so `projectOf` or
 * `editableProjectOf` has to run first, and `pageIn` and `shotIn` then only compare project ids.
 * `pageRecords` and `shotRecord` copy stored rows and add values derived from the layout and from
 * related rows.
 */
import { Refusal, type Call, type Store } from '../core/call.ts'
import { addRow, rowsOf } from '../core/rows.ts'
import { ownedBy } from '../money/money.ts'
import { chapterOf } from '../novels/owned.ts'
import { castOf, ownChapterOf } from '../worlds/chapter-texts.ts'
import { boxOf, layoutOf, pageSize } from './layouts.ts'
import type { ComicPageRow, ComicProjectRow, ComicShotRow } from './rows.ts'
import { newProject } from './seed/comics.ts'

/**
 * `source` decides where `chapter_id` is looked up, so the two belong together. A whole project
 * row fits this type too.
 */
type Chapter = Pick<ComicProjectRow, 'source' | 'chapter_id'>

/** Returns the title of the chapter. Refuses chapters of other users. */
const ownChapterTitle = (call: Call, { source, chapter_id }: Chapter) =>
  source === 'worldview' ? ownChapterOf(call, chapter_id).title : chapterOf(call, chapter_id).chapter_title

/**
 * Does not check who owns the chapter; `findOrCreateProject` does that before it calls this.
 */
export const projectOfChapter = (store: Store, { source, chapter_id }: Chapter) =>
  rowsOf(store.comicProjects).find((row) => row.source === source && row.chapter_id === chapter_id)

export function findOrCreateProject(call: Call, chapter: Chapter) {
  // Must come first even if the project exists and the title is not needed: it throws for chapters
  // of other users before a row is added.
  const title = ownChapterTitle(call, chapter)
  return (
    projectOfChapter(call.store, chapter) ??
    addRow<ComicProjectRow>(call.store.comicProjects, newProject(chapter.source, chapter.chapter_id, title))
  )
}

export function projectOf(call: Call) {
  const project = call.store.comicProjects[String(call.body.project_id)]
  if (!project) throw new Refusal('漫画工程不存在', 404)
  // Called only for its refusal; the title is not used.
  ownChapterTitle(call, project)
  return project
}

/**
 * Returns the project that the request names. Refuses comics that are under review or published, which cannot be
 * changed.
 */
export function editableProjectOf(call: Call) {
  const project = projectOf(call)
  if (project.is_locked) throw new Refusal('该漫画已提交审核或已发布，禁止编辑', 403)
  return project
}

/**
 * Returns the characters that can appear in the comic. For a novel's chapter, these are the user's six oldest
 * characters.
 */
export const charactersOf = (call: Call, { source, chapter_id }: ComicProjectRow) =>
  source === 'worldview'
    ? castOf(call, ownChapterOf(call, chapter_id))
    : ownedBy(call.store.ocCharacters, call.user).reverse().slice(0, 6)

export const pagesOf = (store: Store, project: ComicProjectRow) =>
  rowsOf(store.comicPages).filter(({ project_id }) => project_id === project.id)

/**
 * Shots whose `project_id` is 0 are left out, even if they still carry the id of the page.
 */
export const shotsOf = (store: Store, page: ComicPageRow) =>
  rowsOf(store.comicShots).filter(({ page_id, project_id }) => project_id && page_id === page.id)

export const layersOf = (store: Store, page: ComicPageRow) =>
  rowsOf(store.comicLayers).filter(({ page_id, project_id }) => project_id && page_id === page.id)

export function pageIn(call: Call, project: ComicProjectRow) {
  // An unknown id gives undefined, which differs from the project's id, so unknown pages and pages
  // of other comics get the same refusal.
  const page = call.store.comicPages[String(call.body.page_id)]
  if (page?.project_id !== project.id) throw new Refusal('页面不存在或已被删除', 404)
  return page
}

export function shotIn({ store, body }: Call, project: ComicProjectRow) {
  const shot = store.comicShots[String(body.shot_id)]
  if (shot?.project_id !== project.id) throw new Refusal('镜头不存在或已被删除', 404)
  return shot
}

export function pageRecords(store: Store, project: ComicProjectRow) {
  // Page numbers come from the position in the list, so they have no gaps: pages with the ids 4, 7
  // and 9 become 1, 2 and 3.
  return pagesOf(store, project).map((page, index) => ({
    ...page,
    page_no: index + 1,
    layout_json: layoutOf(page.layout_code)?.layout_json ?? [],
    raw_image_url: page.image_url,
    image_width: page.image_url ? pageSize.width : 0,
    image_height: page.image_url ? pageSize.height : 0,
  }))
}

export function shotRecord(call: Call, shot: ComicShotRow) {
  const { store } = call
  const scene = store.comicScenes[shot.selected_scene_id]
  // The shot's page must still have a row here. Slots count from 0: slot 1 of the layout `opening`
  // is 384 by 538 pixels. These sizes are reported only once the shot has a drawn image.
  const { width, height } = boxOf(store.comicPages[shot.page_id].layout_code, shot.slot_index)
  return {
    ...shot,
    selected_scene: scene?.project_id ? scene : null,
    characters: shot.action_roles_json.flatMap(({ character_id }) => {
      // Characters that no longer exist are dropped from the list, because `flatMap` removes the
      // empty array.
      const character = store.ocCharacters[character_id]
      return character ? { id: character.id, name: character.name } : []
    }),
    generated_image_url: shot.drawn.at(-1) ?? '',
    image_width: shot.drawn.length ? width : 0,
    image_height: shot.drawn.length ? height : 0,
    status: shot.shot_status,
  }
}
