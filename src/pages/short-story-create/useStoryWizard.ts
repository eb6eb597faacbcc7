import { computed, reactive, ref } from 'vue'
import type { StillWanted } from '@/api/quote'
import { runChecks } from '@/components/creation/checks'
import { emptyCreationForm, type CreationForm } from '@/components/creation/creation-form'
import { useFlow, type CreationStep } from '@/components/creation/flow'
import { generateTitle } from '@/components/creation/generations'
import { shortStoryWork, type ShortStoryForm } from '@/components/creation/story/short-story'
import { useShortStory } from '@/components/creation/story/useShortStory'
import { useNewWork } from '@/components/creation/useNewWork'
import { isWorthKeeping } from '@/components/creation/worth-keeping'
import { createPaidRequest } from '@/composables/create-paid-request'
import { usePaidRequest } from '@/composables/usePaidRequest'
import { storyRules } from './story-rules'
import { useStoryCover } from './useStoryCover'
import { useStoryTemplate } from './useStoryTemplate'
import { failureTeller, messageIn } from './wizard-failure'

/** What is kept of a story that does not exist yet. */
interface Draft {
  step: CreationStep
  form: CreationForm
  story: ShortStoryForm
  picksTemplate: boolean
}

/** A short story from its idea to the work that holds it. It outlives its page, which the way to a purchase closes. */
export function useStoryWizard(draft: Partial<Draft> | null) {
  const form = reactive<CreationForm>({ ...emptyCreationForm(), ...draft?.form })
  const { creationStep: step, goOn, goBack } = useFlow(ref('short'), draft?.step ?? 'audience')
  const isGivenUp = ref(false)
  const isOver = computed(() => isGivenUp.value || step.value === 'done')
  let isPageOpen: StillWanted = () => false
  const isWanted = () => isPageOpen() && !isGivenUp.value
  const tellFailure = failureTeller(isWanted)

  const { picksTemplate, ...template } = useStoryTemplate(form, {
    step,
    isWanted,
    tellFailure,
    wasPicked: draft?.picksTemplate,
  })
  const shortStory = useShortStory(
    draft?.story,
    {
      creationForm: form,
      creationStep: step,
      goOn,
      isWanted,
      reportFailure: (failure) => tellFailure(failure),
    },
    storyRules,
  )
  const story = shortStory.shortStoryForm
  const cover = useStoryCover({
    form,
    onStep: (shown) => (step.value = shown === 'choice' ? 'cover' : 'result'),
    onError: tellFailure,
    isWanted,
  })
  const titleRun = usePaidRequest(isWanted)
  const { createdId, create } = useNewWork(messageIn, (problem) => tellFailure(problem, '创建失败'))
  const creating = ref(false)

  function confirmTemplate() {
    if (runChecks([[!form.template, '请先选择模板']])) goOn()
  }

  function nameStory() {
    const { story_background, main_plot } = story
    const about = { story_background, main_plot }
    const text = 'AI生成小说标题将消耗20字包，确定继续吗？'
    const paidRequest = createPaidRequest({ kind: 'title', subject: form.key, isWanted })
    return titleRun.confirmAndRun({ title: '提示', text, confirmText: '确定', paidRequest }, () =>
      generateTitle(form, paidRequest, { about, emptyText: '生成失败，请重试' }).catch(tellFailure),
    )
  }

  async function createStory() {
    if (creating.value) return
    creating.value = true
    try {
      await cover.sendPicked()
      if (!isGivenUp.value && (await create(shortStoryWork(form, story)))) step.value = 'done'
    } catch (problem) {
      void tellFailure(problem)
    } finally {
      creating.value = false
    }
  }

  /** Where the author stands again should what is awaited never come. */
  function lastingStep(): CreationStep {
    const isAwaited = cover.isUnsent.value || cover.generating.value
    if (step.value === 'result' && isAwaited) return 'cover'
    return step.value === 'template' && !form.template && !picksTemplate.value ? 'idea' : step.value
  }

  /** What exists nowhere else, but for a picture that can be picked again. */
  const unsaved = computed<Draft | null>(() => {
    if (isOver.value || !isWorthKeeping(form, story)) return null
    return {
      step: lastingStep(),
      form: { ...form, covers: cover.lastingCovers.value },
      story: shortStory.draftToStore.value,
      picksTemplate: picksTemplate.value,
    }
  })

  function open(isOpen: StillWanted) {
    isPageOpen = isOpen
    if (!unsaved.value) step.value = 'audience'
  }

  return {
    form,
    step,
    goOn,
    goBack,
    isOver,
    unsaved,
    open,
    giveUp: () => void (isGivenUp.value = true),
    picksTemplate,
    ...template,
    confirmTemplate,
    shortStory,
    naming: titleRun.running,
    nameStory,
    cover,
    creating,
    createdId,
    createStory,
  }
}

export type StoryWizard = ReturnType<typeof useStoryWizard>
