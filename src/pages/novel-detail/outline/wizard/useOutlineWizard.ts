import { computed, reactive, ref } from 'vue'
import { hasCharacters } from '@/components/creation/story/cast'
import { useNextAction, type NextAction } from '@/components/creation/story/useNextAction'
import { draftStoreIn } from '@/composables/draft-store'
import { useWizardVisibility } from '@/composables/useWizardVisibility'
import { fillMissingFields } from '@/composables/useUnsavedBackup'
import { showToast } from '@/platform/dialogs'
import { trackLoginExpiry } from '@/shell/login-gates'
import { askNoticeConfirm, showPageAlert } from '../../page-dialogs'
import { emptyPlan, hasContent, isChapterCount, stepNumbers, type OutlinePlan } from './plan'
import { savePlan } from './save-plan'
import { useOutlineGeneration } from './useOutlineGeneration'

interface OutlineAction extends NextAction {
  /** Shown if the user wants to go on without AI, but has not filled in this step. By default, `problem` is shown. */
  skipProblem?: string
}

const isFilled = (text: string) => text.trim() !== ''

/**
 * The wizard for a new outline: number of chapters, background, characters, plot and highlights. It keeps running if
 * the user leaves the page, because a text that was paid for may still arrive.
 */
export function useOutlineWizard(novelId: string, draft: Partial<OutlinePlan> | null) {
  const plan = reactive(fillMissingFields(emptyPlan(), draft))
  const { isOpened, isGivenUp, open, close, giveUp, isStillWanted, isVisible } = useWizardVisibility()
  const isOver = computed(() => isGivenUp.value || plan.step === stepNumbers.done)
  const generation = useOutlineGeneration(novelId, plan, { isPageOpen: isStillWanted, isVisible, close })
  const { liveTexts, generatingCast, isCastByAi } = generation
  const saving = ref(false)
  const busy = computed(() => generation.isAnyRunning.value || saving.value)

  /** The data to store on the device; null if the user has nothing to lose. */
  const unsavedDraft = computed<OutlinePlan | null>(() => {
    if (isOver.value || !(generation.isAnyRunning.value || hasContent(plan))) return null
    const { background, plot, highlights } = liveTexts
    return {
      ...plan,
      background: background.textToStore.value,
      plot: plot.textToStore.value,
      highlights: highlights.textToStore.value,
    }
  })

  /**
   * Called while a new outline is being saved. Asks the user whether it may replace the existing outline and
   * characters. If the user has closed the wizard, the question appears on the novel page. If the user has left the
   * novel page, too, nothing is replaced.
   */
  const confirmReplacement = async (question: string) =>
    isStillWanted() && (await askNoticeConfirm('提示', question, '确定替换'))

  async function save() {
    saving.value = true
    const hasLoginExpired = trackLoginExpiry()
    const problem = await savePlan(novelId, plan, confirmReplacement)
    saving.value = false
    if (problem) return hasLoginExpired() || showPageAlert(problem)
    if (problem === null) {
      if (!isOver.value && !isStillWanted()) showToast('新大纲还没有保存，回到小说的“大纲”后可以继续')
      return
    }
    if (!isVisible()) showToast('大纲已创建完成')
    plan.step = stepNumbers.done
  }

  const nextActions: OutlineAction[] = [
    {
      label: '下一步：生成故事背景',
      isReady: () => isChapterCount(plan.chapterCount),
      problem: '请输入有效的章节数（10-10000）',
      priceQuestion: 'AI生成故事背景将消耗500字包，确定继续吗？',
      replacesContent: () => isFilled(plan.background),
      newPaidRequest: generation.paidRequestFactory('background'),
      run: generation.writeBackground,
    },
    {
      label: '下一步：生成角色',
      isReady: () => isFilled(plan.background),
      problem: '请先填写故事背景设定',
      skipProblem: '请填写故事背景设定',
      priceQuestion: 'AI生成角色设定将消耗500字包，确定继续吗？',
      replacesContent: () => hasCharacters(plan.cast),
      newPaidRequest: generation.paidRequestFactory('cast'),
      run: generation.generateCast,
    },
    {
      label: '下一步：生成情节',
      isReady: () => plan.cast.protagonists.length > 0,
      problem: '必须至少有一个主角才能进入下一步',
      priceQuestion: 'AI生成故事主要情节将消耗1500字包，确定继续吗？',
      replacesContent: () => isFilled(plan.plot),
      newPaidRequest: generation.paidRequestFactory('plot'),
      run: generation.writePlot,
    },
    {
      label: '下一步：生成亮点',
      isReady: () => isFilled(plan.plot),
      problem: '请先填写故事情节',
      skipProblem: '请填写故事情节',
      priceQuestion: 'AI生成亮点&简介将消耗500字包，确定继续吗？',
      replacesContent: () => isFilled(plan.highlights),
      newPaidRequest: generation.paidRequestFactory('highlights'),
      run: generation.writeHighlights,
    },
    { label: '完成', isReady: () => isFilled(plan.highlights), problem: '请填写主题亮点', run: save },
  ]
  const nextAction = computed(() => {
    const action = nextActions[plan.step]!
    return saving.value ? { ...action, label: '保存中...' } : action
  })
  const goOn = useNextAction({
    nextAction: () => nextAction.value,
    isWanted: isVisible,
    showProblem: showPageAlert,
  })

  function skip() {
    const { isReady, problem, skipProblem = problem } = nextAction.value
    if (isReady()) plan.step++
    else void showPageAlert(skipProblem)
  }

  return {
    plan,
    characterDrafts: draftStoreIn(plan.typed),
    isOpened,
    isOver,
    open,
    close,
    giveUp,
    liveTexts,
    generatingCast,
    isCastByAi,
    busy,
    saving,
    unsavedDraft,
    nextAction,
    goOn,
    skip,
  }
}

export type OutlineWizard = ReturnType<typeof useOutlineWizard>
