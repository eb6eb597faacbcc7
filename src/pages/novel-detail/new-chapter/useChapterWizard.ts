import { computed, reactive, ref, toRef } from 'vue'
import { api } from '@/api'
import { isOutcomeUnknown, outcomeOf } from '@/api/outcomes'
import { cancelledText } from '@/api/failure-keywords'
import type { NewChapter, NovelChapter } from '@/api/records/novel'
import type { Id } from '@/api/records/reply'
import { isSuccess, replyText } from '@/api/replies'
import { useLiveText } from '@/components/creation/useLiveText'
import { createPaidRequest } from '@/composables/create-paid-request'
import { isSameTrimmed, createOnceSender } from '@/composables/send-once'
import { usePaidRequest } from '@/composables/usePaidRequest'
import { useWizardVisibility } from '@/composables/useWizardVisibility'
import { showModal, showToast } from '@/platform/dialogs'
import { trackLoginExpiry } from '@/shell/login-gates'
import { routeGenerationError, readableMessage } from '../failed-generation'
import { extractChapterTitle } from './outline-title'
import { emptyPlan, hasContent, type ChapterPlan } from './plan'
import { outlineRequest } from './requests'

const noOutlineText = '生成失败，未获得任何大纲内容。请重试；若因字包不足或会员到期，请先充值或续费。'

/**
 * The wizard for a new chapter, from the choice of plot lines to the finished chapter. It keeps running if the user
 * leaves the page, because the outline was paid for and may still arrive.
 */
export function useChapterWizard(novelId: string, draft: Partial<ChapterPlan> | null) {
  const plan = reactive({ ...emptyPlan(), ...draft })
  const hasTitleOrOutline = () => (plan.title + plan.outline).trim() !== ''
  // The app may have been closed while AI was writing, or the plan may come from a version without this field.
  plan.hasOutlineFields ||= hasTitleOrOutline()
  const recommendation = reactive({ running: false, options: toRef(plan, 'recommendations') })
  const { isOpened, isGivenUp, open, close, giveUp, isStillWanted, isVisible } = useWizardVisibility()
  const isCreated = ref(false)
  const isOver = computed(() => isGivenUp.value || isCreated.value)
  const newPaidRequest = () =>
    createPaidRequest({ kind: 'chapter_outline', subject: novelId, isWanted: isVisible })
  const liveOutline = useLiveText(toRef(plan, 'outline'), { newPaidRequest })
  const unsavedDraft = computed<ChapterPlan | null>(() =>
    isOver.value || !(recommendation.running || hasContent(plan))
      ? null
      : { ...plan, outline: liveOutline.textToStore.value },
  )

  const { confirmAndRun } = usePaidRequest(isVisible)
  const priceText = '生成章节将消耗500字数，确定继续吗？'
  const priceQuestion = () => ({
    title: '确认生成章节大纲',
    text: hasTitleOrOutline() ? `新的标题和大纲会替换现有内容。${priceText}` : priceText,
    confirmText: '确定',
    paidRequest: newPaidRequest(),
  })
  const generateChapterOutline = () =>
    confirmAndRun(priceQuestion(), async () => {
      const path = 'chapter.php?action=generate_chapter_stream'
      const wasOutlineEmpty = !plan.outline.trim()
      const result = await liveOutline.write(path, outlineRequest(novelId, plan))
      if (!result) return
      if ('finalEvent' in result) {
        plan.title = extractChapterTitle(plan.outline)
        plan.hasOutlineFields = true
        if (isVisible()) showToast({ title: '大纲生成完成', icon: 'success' })
        return
      }
      if (wasOutlineEmpty) plan.outline = ''
      const { failure } = result
      const message = failure ? readableMessage(failure, '生成失败，请重试') : noOutlineText
      const isWanted = message === cancelledText ? isVisible : isStillWanted
      void routeGenerationError(message, { isWanted, close })
    })

  const creatingChapter = ref(false)
  let existingChapters: NovelChapter[] | null = null
  const send = createOnceSender<NewChapter, NovelChapter>({
    send: api.createChapter,
    existingRows: () => existingChapters,
    loadRows: () => api.getChapters(novelId),
    isCreatedFrom: ({ chapter_title }, body) => isSameTrimmed(chapter_title, body.chapter_title),
    retryKey: ({ chapter_title, chapter_outline }) => [chapter_title, chapter_outline],
    pending: plan.unanswered,
    storePending: (unanswered) => (plan.unanswered = unanswered),
  })

  /**
   * Creates the chapter. Resolves with its id, or tells the user why it failed and resolves with undefined.
   *
   * `before` are the existing chapters, or null if they are not loaded. If the reply is lost, the chapters are loaded
   * again. A chapter that has the right title and is not in `before` must be the new one.
   */
  async function create(body: NewChapter, before: NovelChapter[] | null, successText: string) {
    if (creatingChapter.value) return
    creatingChapter.value = true
    existingChapters = before
    const hasLoginExpired = trackLoginExpiry()
    const reply = await outcomeOf(send(body))
    creatingChapter.value = false
    const id: Id | undefined = isSuccess(reply) ? reply?.data?.id : undefined
    if (id !== undefined) {
      const wasSheetOpen = isVisible()
      // A chapter without an outline is empty: the user writes it without the plan. So the plan is kept, because it may
      // contain recommendations that were paid for.
      isCreated.value = body.chapter_outline !== '' || unsavedDraft.value === null
      close()
      showToast({ title: successText, icon: 'success' })
      return { id, wasSheetOpen }
    }
    if (hasLoginExpired(reply) || reply?.message === cancelledText) return
    const fallback = isOutcomeUnknown(reply) ? '创建失败，请重试' : '创建失败，请检查填写内容后重试'
    const content = readableMessage(replyText(reply, ''), fallback)
    void showModal({ title: '创建章节失败', content, showCancel: false, confirmText: '知道了' })
  }

  return {
    plan,
    recommendation,
    isOpened,
    isOver,
    open,
    close,
    giveUp,
    unsavedDraft,
    liveOutline,
    hasTitleOrOutline,
    generateChapterOutline,
    creatingChapter,
    create,
  }
}

export type ChapterWizard = ReturnType<typeof useChapterWizard>
