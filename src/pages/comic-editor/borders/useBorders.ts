import { computed, ref, shallowRef, type Ref } from 'vue'
import { isForbiddenOrGone } from '@/api/outcomes'
import type { ComicPage, FrameLine, PageFrame, Sides } from '@/api/records/comics'
import type { ApiError, Id } from '@/api/records/reply'
import { useDebouncedSaving } from '@/composables/useDebouncedSaving'
import { callComicAction } from '../calls/comic-action'
import { clampNumber } from '../clamp-number'
import type { PendingSaves } from '../frame/usePendingSaves'
import type { Pages } from '../page-list/usePages'
import {
  penLineStyle,
  penOf,
  redrawn,
  withEdgeToggled,
  withGutterToggled,
  withInnerLines,
  withOuterLines,
} from './frame-edits'
import { detectGutterLines } from './gutters'
import { emptyFrame, FRAME_LIMITS, hasLines, normalizePageFrame, usualLine } from './page-frame'
import { useSlotFrames } from './useSlotFrames'

interface Editor {
  projectId: Ref<Id | undefined>
  pages: Pages
  pendingSaves: Pick<PendingSaves, 'register'>
  showMessage: (text: string) => void
}
interface Change {
  page: Id
  frame: PageFrame | null
}

const { width: widths, rotate: turns, slant: slants } = FRAME_LIMITS

/** The lines around and between the pictures of a page. One pen draws them all. */
export function useBorders({ projectId, pages, pendingSaves, showMessage }: Editor) {
  const { currentPage } = pages
  const slotFrames = useSlotFrames({ projectId, pages })
  const { isOutdated, refreshSlotFrames } = slotFrames

  async function save({ page, frame }: Change) {
    try {
      const body = { project_id: projectId.value, page_id: page, frame_json: frame }
      const reply = await callComicAction('save_page_frame', body).catch(pages.rethrowAndReloadIfGone)
      pages.setPageFields(page, {
        frame_json: frame,
        frame_png: reply?.frame_png || '',
        image_url: '',
        merge_status: 0,
      })
    } catch (failure) {
      showMessage('边框保存失败')
      // A comic that is out keeps its frames; anything else may be mended by sending it again.
      if (isForbiddenOrGone(failure as ApiError)) return
      throw failure
    }
    if (`${page}` === `${currentPage.value?.id}`) isOutdated.value = true
    refreshSlotFrames(page)
  }
  const { unsaved, saveLater, saveNow } = useDebouncedSaving(400, save)
  pendingSaves.register(saveNow, () => !unsaved.size)

  /** As its author has left it, whether the service knows that already or not. */
  function frameOf(page: ComicPage | undefined): PageFrame | null {
    const change = unsaved.get(`${page?.id}`)
    return change ? change.frame : normalizePageFrame(page?.frame_json)
  }

  const isOpen = ref(false)
  const frameWork = computed(() => frameOf(currentPage.value))
  const overviewPen = shallowRef<FrameLine>(usualLine)
  const gutters = computed(() => detectGutterLines(currentPage.value?.layout_json))

  function openFrameEditor() {
    if (!currentPage.value) return showMessage(pages.list.value.length ? '请先选择页面' : '请先完成一键分镜')
    overviewPen.value = penOf(frameWork.value)
    isOpen.value = true
  }

  /** A page without lines has no frame, and has none at once. */
  function change(next: (frame: PageFrame, pen: FrameLine, gutters: number) => PageFrame) {
    const page = currentPage.value
    if (!page) return
    const frame = next(frameWork.value ?? emptyFrame(), penLineStyle(overviewPen.value), gutters.value.length)
    const isFramed = hasLines(frame)
    saveLater(page.id, { page: page.id, frame: isFramed ? frame : null })
    if (!isFramed) void saveNow()
  }

  return {
    ...slotFrames,
    /** Pictures of the service show the frame as it is now. */
    hasPictures: computed(
      () =>
        Object.keys(slotFrames.slotFramePngs.value).length > 0 &&
        !isOutdated.value &&
        !unsaved.has(`${currentPage.value?.id}`),
    ),
    frameOf,
    isOpen,
    frameWork,
    overviewPen,
    gutters,
    openFrameEditor,
    closeFrameEditor: () => void (isOpen.value = false),
    setPenField(field: Partial<FrameLine>) {
      const pen = { ...overviewPen.value, ...field }
      overviewPen.value = { ...pen, width: clampNumber(pen.width || 1, widths.min, widths.max) }
      change(redrawn)
    },
    applyFramePreset(preset: 'none' | 'outer' | 'inner') {
      change({ none: emptyFrame, outer: withOuterLines, inner: withInnerLines }[preset])
    },
    toggleFrameEdge: (side: keyof Sides<unknown>) =>
      change((frame, pen) => withEdgeToggled(frame, side, pen)),
    toggleFrameGutter: (place: number) => change((frame, pen) => withGutterToggled(frame, place, pen)),
    setFrameRotate: (angle: number) =>
      change((frame) => ({ ...frame, rotate: clampNumber(angle, turns.min, turns.max) })),
    setGutterSlant: (angle: number) =>
      change((frame) => ({ ...frame, gutter_slant: clampNumber(angle, slants.min, slants.max) })),
  }
}
