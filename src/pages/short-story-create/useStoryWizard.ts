import { computed, reactive, ref } from 'vue'
import type { IsWanted } from '@/api/quote'
import { checkOrToast } from '@/components/creation/checks'
import { emptyCreationForm, type CreationForm } from '@/components/creation/creation-form'
import { useFlow, type CreationStep } from '@/components/creation/flow'
import { generateTitle } from '@/components/creation/generations'
import { shortStoryBody, type ShortStoryForm } from '@/components/creation/story/short-story'
import { useShortStory } from '@/components/creation/story/useShortStory'
import { useNewWork } from '@/components/creation/useNewWork'
import { isWorthKeeping } from '@/components/creation/worth-keeping'
import { createPaidRequest } from '@/composables/create-paid-request'
import { usePaidRequest } from '@/composables/usePaidRequest'
import { storyRules } from './story-rules'
import { useStoryCover } from './useStoryCover'
import { useStoryTemplate } from './useStoryTemplate'
import { createFailureReporter, failureMessage } from './wizard-failure'

/** The unfinished story as it is stored on the device. */
interface Draft {
  step: CreationStep
  form: CreationForm
  story: ShortStoryForm
  /** Whether the user chooses the template without AI. */
  picksTemplate: boolean
}

/**
 * State of the wizard that creates a short story. It lives on after its page has closed, since users who run out of
 * credits are sent to another page to buy some.
 */
export function useStoryWizard(draft: Partial<Draft> | null) {
  const form = reactive<CreationForm>({ ...emptyCreationForm(), ...draft?.form })
  const { creationStep: step, goOn, goBack } = useFlow(ref('short'), draft?.step ?? 'audience')
  const isGivenUp = ref(false)
  const isOver = computed(() => isGivenUp.value || step.value === 'done')
  let isPageOpen: IsWanted = () => false
  const isWanted = () => isPageOpen() && !isGivenUp.value
  const reportWizardError = createFailureReporter(isWanted)

  const { isTemplateManual, ...template } = useStoryTemplate(form, {
    step,
    isWanted,
    reportWizardError,
    wasTemplateManual: draft?.picksTemplate,
  })
  const shortStory = useShortStory(
    draft?.story,
    {
      creationForm: form,
      creationStep: step,
      goOn,
      isWanted,
      reportFailure: (failure) => reportWizardError(failure),
    },
    storyRules,
  )
  const story = shortStory.shortStoryForm
  const cover = useStoryCover({
    form,
    showStep: (shown) => (step.value = shown === 'choice' ? 'cover' : 'result'),
    onError: reportWizardError,
    isWanted,
  })
  const titleRequest = usePaidRequest(isWanted)
  const { createdId, create } = useNewWork(failureMessage, (problem) =>
    reportWizardError(problem, '创建失败'),
  )
  const creating = ref(false)

  function confirmTemplate() {
    if (checkOrToast([[!form.template, '请先选择模板']])) goOn()
  }

  function generateStoryTitle() {
    const { story_background, main_plot } = story
    const about = { story_background, main_plot }
    const text = 'AI生成小说标题将消耗20字包，确定继续吗？'
    const paidRequest = createPaidRequest({ kind: 'title', subject: form.key, isWanted })
    return titleRequest.confirmAndRun({ title: '提示', text, confirmText: '确定', paidRequest }, () =>
      generateTitle(form, paidRequest, { about, emptyText: '生成失败，请重试' }).catch(reportWizardError),
    )
  }

  async function createStory() {
    if (creating.value) return
    creating.value = true
    try {
      await cover.uploadPicked()
      if (!isGivenUp.value && (await create(shortStoryBody(form, story)))) step.value = 'done'
    } catch (problem) {
      void reportWizardError(problem)
    } finally {
      creating.value = false
    }
  }

  /**
   * The step on which the wizard opens after a restart of the app. A restart loses a picked picture, and a cover or
   * template that is still being generated. The wizard then opens on the step where the user can request or pick it
   * again.
   */
  function stepToStore(): CreationStep {
    const isAwaited = cover.needsUpload.value || cover.generating.value
    if (step.value === 'result' && isAwaited) return 'cover'
    return step.value === 'template' && !form.template && !isTemplateManual.value ? 'idea' : step.value
  }

  /** The data to store on the device; null if there is nothing to lose. */
  const unsavedDraft = computed<Draft | null>(() => {
    if (isOver.value || !isWorthKeeping(form, story)) return null
    return {
      step: stepToStore(),
      form: { ...form, covers: cover.coversToStore.value },
      story: shortStory.draftToStore.value,
      picksTemplate: isTemplateManual.value,
    }
  })

  function open(isOpen: IsWanted) {
    isPageOpen = isOpen
    if (!unsavedDraft.value) step.value = 'audience'
  }

  return {
    form,
    step,
    goOn,
    goBack,
    isOver,
    unsavedDraft,
    open,
    giveUp: () => void (isGivenUp.value = true),
    isTemplateManual,
    ...template,
    confirmTemplate,
    shortStory,
    generatingTitle: titleRequest.running,
    generateStoryTitle,
    cover,
    creating,
    createdId,
    createStory,
  }
}

export type StoryWizard = ReturnType<typeof useStoryWizard>
