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
  lineStyleOf,
  withLineStyle,
  withEdgeToggled,
  withGutterToggled,
  withInnerLines,
  withOuterLines,
} from './frame-edits'
import { detectGutterLines } from './gutters'
import { emptyFrame, FRAME_LIMITS, hasLines, normalizePageFrame, defaultLine } from './page-frame'
import { useSlotFrames } from './useSlotFrames'

interface Editor {
  projectId: Ref<Id | undefined>
  pages: Pages
  pendingSaves: Pick<PendingSaves, 'register'>
  showEditorMessage: (text: string) => void
}
interface Change {
  pageId: Id
  frame: PageFrame | null
}

const { width: widthLimits, rotate: rotateLimits, slant: slantLimits } = FRAME_LIMITS

/**
 * The frame of a page: the lines around and between its pictures. All lines of a page have the same style,
 * `overviewPen`.
 */
export function useBorders({ projectId, pages, pendingSaves, showEditorMessage }: Editor) {
  const { currentPage } = pages
  const slotFrames = useSlotFrames({ projectId, pages })
  const { areFramesOutdated, refreshSlotFrames } = slotFrames

  async function save({ pageId, frame }: Change) {
    try {
      const body = { project_id: projectId.value, page_id: pageId, frame_json: frame }
      const reply = await callComicAction('save_page_frame', body).catch(pages.rethrowAndReloadIfGone)
      pages.setPageFields(pageId, {
        frame_json: frame,
        frame_png: reply?.frame_png || '',
        image_url: '',
        merge_status: 0,
      })
    } catch (failure) {
      showEditorMessage('边框保存失败')
      // Drops the change if it is forbidden or its page was deleted. Otherwise it is sent again with the next change.
      if (isForbiddenOrGone(failure as ApiError)) return
      throw failure
    }
    if (`${pageId}` === `${currentPage.value?.id}`) areFramesOutdated.value = true
    refreshSlotFrames(pageId)
  }
  const { unsavedChanges, saveLater: scheduleFrameSave, saveNow } = useDebouncedSaving(400, save)
  pendingSaves.register(saveNow, () => !unsavedChanges.size)

  /**
   * Returns the frame of a page (the lines around and between its pictures), including changes that are not saved
   * yet.
   */
  function frameOf(page: ComicPage | undefined): PageFrame | null {
    const change = unsavedChanges.get(`${page?.id}`)
    return change ? change.frame : normalizePageFrame(page?.frame_json)
  }

  const isFrameEditorOpen = ref(false)
  const frameWork = computed(() => frameOf(currentPage.value))
  const overviewPen = shallowRef<FrameLine>(defaultLine)
  const gutters = computed(() => detectGutterLines(currentPage.value?.layout_json))

  function openFrameEditor() {
    if (!currentPage.value)
      return showEditorMessage(pages.list.value.length ? '请先选择页面' : '请先完成一键分镜')
    overviewPen.value = lineStyleOf(frameWork.value)
    isFrameEditorOpen.value = true
  }

  /**
   * Changes the lines around and between the pictures of the open page. They are saved after a short pause, because
   * dragging a slider changes them many times.
   */
  function changeFrame(edit: (frame: PageFrame, lineStyle: FrameLine, gutterCount: number) => PageFrame) {
    const page = currentPage.value
    if (!page) return
    const frame = edit(frameWork.value ?? emptyFrame(), penLineStyle(overviewPen.value), gutters.value.length)
    const isFramed = hasLines(frame)
    scheduleFrameSave(page.id, { pageId: page.id, frame: isFramed ? frame : null })
    if (!isFramed) void saveNow()
  }

  return {
    ...slotFrames,
    /**
     * The service draws the lines around the pictures as images. True if these images are loaded and show the user's
     * latest changes.
     */
    areFramePngsCurrent: computed(
      () =>
        Object.keys(slotFrames.slotFramePngs.value).length > 0 &&
        !areFramesOutdated.value &&
        !unsavedChanges.has(`${currentPage.value?.id}`),
    ),
    frameOf,
    isFrameEditorOpen,
    frameWork,
    overviewPen,
    gutters,
    openFrameEditor,
    closeFrameEditor: () => void (isFrameEditorOpen.value = false),
    setPenField(field: Partial<FrameLine>) {
      const lineStyle = { ...overviewPen.value, ...field }
      overviewPen.value = {
        ...lineStyle,
        width: clampNumber(lineStyle.width || 1, widthLimits.min, widthLimits.max),
      }
      changeFrame(withLineStyle)
    },
    applyFramePreset(preset: 'none' | 'outer' | 'inner') {
      changeFrame({ none: emptyFrame, outer: withOuterLines, inner: withInnerLines }[preset])
    },
    toggleFrameEdge: (side: keyof Sides<unknown>) =>
      changeFrame((frame, lineStyle) => withEdgeToggled(frame, side, lineStyle)),
    toggleFrameGutter: (index: number) =>
      changeFrame((frame, lineStyle) => withGutterToggled(frame, index, lineStyle)),
    setFrameRotate: (angle: number) =>
      changeFrame((frame) => ({ ...frame, rotate: clampNumber(angle, rotateLimits.min, rotateLimits.max) })),
    setGutterSlant: (angle: number) =>
      changeFrame((frame) => ({
        ...frame,
        gutter_slant: clampNumber(angle, slantLimits.min, slantLimits.max),
      })),
  }
}
