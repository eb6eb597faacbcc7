import { ok, Refusal, type Call, type Endpoint } from '../../core/call.ts'
import { picture } from '../../core/pictures.ts'
import { storeFrameImages, storeLongImage, discardMergedImage } from '../merging.ts'
import { editableProjectOf, pageIn, pagesOf, projectOf, shotsOf } from '../projects.ts'
import { submitForReview } from '../reviews.ts'
import type { ComicPageRow } from '../rows.ts'

const frameStyles = ['single', 'double', 'white_gutter', 'round', 'rough', 'shadow']

/**
 * Counts how many comic pictures of these pages are drawn, and how many are missing. As long as one is missing, the
 * pages cannot be merged into images, and the comic cannot be published.
 */
function readiness({ store }: Call, pages: ComicPageRow[]) {
  const shots = pages.flatMap((page) => shotsOf(store, page))
  const generated = shots.filter(({ shot_image_url }) => shot_image_url).length
  const missing = shots.length - generated
  return { ready: shots.length > 0 && !missing, missing, total: shots.length, generated }
}

/**
 * The calls that finish a comic: they draw lines around the pictures, merge each page into one image, and publish.
 */
export const comicPublishing: Endpoint = {
  frame_style_previews: () =>
    ok({ list: Object.fromEntries(frameStyles.map((key) => [key, picture(120, 80, key, 'line')])) }),

  save_page_frame: (call) => {
    const page = pageIn(call, editableProjectOf(call))
    page.frame_json = call.body.frame_json ?? null
    page.frame_png = storeFrameImages(call.store, page).page
    discardMergedImage(page)
    return ok({ frame_png: page.frame_png })
  },

  render_page_slot_frames: (call) => {
    const page = pageIn(call, projectOf(call))
    return ok({ frames: storeFrameImages(call.store, page).slots })
  },

  check_preview_ready: (call) => {
    const project = projectOf(call)
    const isPage = call.body.scope === 'page'
    return ok(readiness(call, isPage ? [pageIn(call, project)] : pagesOf(call.store, project)))
  },

  generate_page_image: (call) => {
    const page = pageIn(call, editableProjectOf(call))
    if (page.merge_status === 2) return ok({ status: 'completed', image_url: page.image_url })
    const { missing } = readiness(call, [page])
    if (missing) throw new Refusal(`还有 ${missing} 个镜头未生成，无法合成`)
    Object.assign(page, { merge_status: 1, merge_error: '', merge_polls: call.store.comicMergePolls })
    return ok({ status: 'pending' })
  },

  publish_project: (call) => {
    const { store, body } = call
    if (body.mode === 'export') {
      const pages = pagesOf(store, projectOf(call))
      if (!readiness(call, pages).generated) return ok({ message: '还没有可以导出的画面' })
      return ok({ image_url: storeLongImage(store, pages) })
    }
    const project = editableProjectOf(call)
    const pages = pagesOf(store, project)
    // Pages with the status 3 could not be merged. Their author may publish the comic without these images.
    const unmerged = pages.filter(({ merge_status }) => ![2, 3].includes(merge_status)).length
    if (!readiness(call, pages).ready) throw new Refusal('还有镜头未生成，请全部生成后再提交审核')
    if (unmerged) throw new Refusal(`还有 ${unmerged} 个页面未合成`)
    submitForReview(store, project)
    return ok({ status: 'pending_audit', message: '该章节已进入审核，审核成功后会自动发布' })
  },
}
