import { ok, withoutLogin, Refusal, type Endpoint, type OpenCall } from '../../core/call.ts'
import { jsonReply } from '../../core/json.ts'
import { addRow } from '../../core/rows.ts'
import { changeCredits } from '../../money/money.ts'
import { mergePage } from '../merging.ts'
import { projectOfChapter, pagesOf } from '../projects.ts'
import type { ComicProjectRow } from '../rows.ts'
import { newProject, published } from '../seed/comics.ts'
import { addStoryboard } from '../storyboard.ts'

/**
 * Returns the published comic of a chapter. Some chapters of the example data are marked with `has_published_comic`,
 * but their comic does not exist yet. It is created when it is first requested.
 */
function publishedComic({ store }: OpenCall, id: unknown): ComicProjectRow | undefined {
  const chapter = store.worldChapters[String(id)]
  if (!chapter) throw new Refusal('章节不存在或已被删除', 404)
  const comic = projectOfChapter(store, { source: 'worldview', chapter_id: chapter.id })
  if (comic || !chapter.has_published_comic) return comic?.publish_status === 'published' ? comic : undefined
  const project = addRow<ComicProjectRow>(store.comicProjects, {
    ...newProject('worldview', chapter.id, chapter.title),
    ...published,
  })
  addStoryboard(store, project, { pageCount: 8, drawnPageCount: 8, isFinished: true, cast: [] })
  return project
}

/** Returns the credits that the reader still has to pay to read the comic; 0 if it is free or already unlocked. */
function unpaidPrice({ store, user }: OpenCall, comic: ComicProjectRow | undefined) {
  if (!comic || (user && store.unlockedComics[`${user.id}:${comic.chapter_id}`])) return 0
  return comic.price
}

export const comic: Endpoint = {
  get_chapter_access: withoutLogin((call) => {
    const price = unpaidPrice(call, publishedComic(call, call.query.chapter_id))
    return ok({ need_unlock: price > 0, price })
  }),

  get_chapter_comic: withoutLogin((call) => {
    const { store, query } = call
    const project = publishedComic(call, query.chapter_id)
    const price = unpaidPrice(call, project)
    if (price) {
      const refusal = { code: 402, msg: '本章需要解锁后阅读', need_unlock: true, price }
      return jsonReply(refusal, 402)
    }
    if (!project) return ok({ has_comic: false, comic: null, panels: [] })
    const pages = pagesOf(store, project)
    for (const page of pages) if (!page.image_url) mergePage(store, page)
    const panels = pages.map(({ id, image_url }) => ({ id, image_url }))
    return ok({ has_comic: true, comic: { id: project.id, title: project.title }, panels })
  }),

  unlock_chapter: (call) => {
    const { store, user, body } = call
    const project = publishedComic(call, body.chapter_id)
    if (!project) throw new Refusal('该章节暂无漫画', 404)
    const price = unpaidPrice(call, project)
    if (user.word_count < price) throw new Refusal('字包余额不足，请先充值', 402)
    changeCredits(store, user, -price, '解锁漫画章节', project.title)
    store.unlockedComics[`${user.id}:${project.chapter_id}`] = true
    return ok(undefined, '解锁成功')
  },
}
