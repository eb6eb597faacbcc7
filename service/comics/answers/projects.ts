import { ok, Refusal, required, type Call, type Endpoint } from '../../core/call.ts'
import { portraitsOf } from '../../characters/portraits.ts'
import { changeCredits } from '../../money/money.ts'
import { withBilling, confirmBilling } from '../billing.ts'
import { comicFonts } from '../fonts.ts'
import {
  charactersOf,
  findOrCreateProject,
  editableProjectOf,
  pagesOf,
  projectOf,
  shotsOf,
} from '../projects.ts'
import type { ComicProjectRow } from '../rows.ts'
import { comicStyles } from '../seed/catalogues.ts'
import { addStoryboard } from '../storyboard.ts'

const isRunning = ({ store }: Call, { id }: ComicProjectRow) => store.comicSplits[id]?.status === 'running'

function deletePages({ store }: Call, project: ComicProjectRow) {
  for (const page of pagesOf(store, project))
    for (const row of [page, ...shotsOf(store, page)]) row.project_id = 0
}

function advanceSplit(call: Call, project: ComicProjectRow) {
  const { store, user } = call
  const split = store.comicSplits[project.id]
  if (split?.status !== 'running' || split.polls-- > 0) return
  if (store.comicSplitFailure) {
    Object.assign(split, { status: 'failed', error: store.comicSplitFailure })
    changeCredits(store, user, split.words, '漫画分镜失败退回')
    return
  }
  split.status = 'completed'
  const cast = charactersOf(call, project).map(({ id }) => id)
  addStoryboard(store, project, { pageCount: 3, cast })
}

export const comicProjects: Endpoint = {
  get_or_create_project: (call) => {
    const source = call.body.source === 'worldview' ? 'worldview' : 'novel'
    return ok(findOrCreateProject(call, { source, chapter_id: Number(call.body.chapter_id) }))
  },

  update_project_meta: (call) => {
    const { title, style_key, context_note } = call.body
    const project = editableProjectOf(call)
    project.style_key = required(style_key, '请先选择画风')
    if (title !== undefined) project.title = String(title)
    if (context_note !== undefined) project.context_note = String(context_note)
    return ok()
  },

  list_project_characters: (call) =>
    ok({
      characters: charactersOf(call, projectOf(call)).map(({ id, name, portrait_thumb_url }) => ({
        id,
        name,
        avatar: portrait_thumb_url,
        default_portrait_id: portraitsOf(call.store, id)[0]?.id ?? 0,
      })),
    }),

  list_styles: () => ok({ styles: comicStyles }),
  list_fonts: () => ok({ fonts: comicFonts }),
  confirm_comic_billing: confirmBilling,

  ai_split_shots: (call) =>
    withBilling(call, 'split', () => {
      const project = editableProjectOf(call)
      if (isRunning(call, project)) throw new Refusal('该章节正在分镜，请稍候')
      return (words) => {
        const { store, body } = call
        if (body.clear_existing) deletePages(call, project)
        store.comicSplits[project.id] = { status: 'running', polls: store.comicSplitPolls, words, error: '' }
        return { status: 'pending', task_id: `split-${project.id}` }
      }
    }),

  check_split_status: (call) => {
    const project = projectOf(call)
    advanceSplit(call, project)
    const split = call.store.comicSplits[project.id]
    if (!split) return ok({ splitting: false, status: '' })
    const pages = pagesOf(call.store, project)
    return ok({
      splitting: split.status === 'running',
      status: split.status,
      page_count: pages.length,
      shot_count: pages.flatMap((page) => shotsOf(call.store, page)).length,
      error: split.error,
    })
  },
}
