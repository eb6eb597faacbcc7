import { computed, reactive, ref } from 'vue'
import { api } from '@/api'
import { incompleteText, storyWizardRefusalWords } from '@/api/failure-words'
import type { StillWanted } from '@/api/quote'
import { accepted } from '@/api/replies'
import { isClean, passes } from '@/components/creation/checks'
import {
  emptyCreationForm,
  noTemplate,
  type CreationForm,
  type TemplateChoice,
} from '@/components/creation/creation-form'
import { useFlow, type CreationStep } from '@/components/creation/flow'
import { generateTitle } from '@/components/creation/generations'
import { hasPeople } from '@/components/creation/story/cast'
import { shortStoryWork, type ShortStoryForm } from '@/components/creation/story/short-story'
import { useShortStory } from '@/components/creation/story/useShortStory'
import { addPiece } from '@/components/creation/template-choice'
import { useNewWork } from '@/components/creation/useNewWork'
import { usePaidRun } from '@/composables/usePaidRun'
import { showToast } from '@/platform/dialogs'
import { tellFailedRun } from '@/shell/failed-run'
import { leadToPurchase } from '@/shell/purchase-prompts'
import { passesAudit } from './audit'
import { storyRules } from './story-rules'
import { useStoryCover } from './useStoryCover'
import { messageIn, toastOf } from './wizard-failure'

/** What is kept of a story that does not exist yet. */
interface Draft {
  step: CreationStep
  form: CreationForm
  story: ShortStoryForm
  picksTemplate: boolean
}

const question = (text: string) => ({ title: '提示', text, confirmText: '确定' })

/** A short story from its idea to the work that holds it. It outlives its page, which the way to a purchase closes. */
export function useStoryWizard(draft: Partial<Draft> | null) {
  const form = reactive<CreationForm>({ ...emptyCreationForm(), ...draft?.form })
  const { creationStep: step, goOn, goBack } = useFlow(ref('short'), draft?.step ?? 'audience')
  /** The author chooses the template, not the service. */
  const picksTemplate = ref(draft?.picksTemplate ?? false)
  const isGivenUp = ref(false)
  const isOver = computed(() => isGivenUp.value || step.value === 'done')
  let isPageOpen: StillWanted = () => false
  const isWanted = () => isPageOpen() && !isGivenUp.value

  const tellFailure = (failure: unknown, fallback = '生成失败') =>
    tellFailedRun({
      message: messageIn(failure),
      words: storyWizardRefusalWords,
      isWanted,
      say: (message) => showToast(toastOf(message, fallback)),
      offer: (purchase) => leadToPurchase(purchase, isWanted),
    })

  const templateRun = usePaidRun(isWanted)
  const titleRun = usePaidRun(isWanted)
  const shortStory = useShortStory(
    draft?.story,
    {
      creationForm: form,
      creationStep: step,
      goOn,
      isWanted,
      tellFailure: (failure) => tellFailure(failure),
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
  const { createdId, create } = useNewWork(messageIn, (problem) => tellFailure(problem, '创建失败'))
  const creating = ref(false)

  async function chooseTemplate() {
    const asked = step.value
    step.value = 'template'
    try {
      const reply = await api.generateShortStoryTemplate({ idea: form.idea, gender: form.gender })
      if (!accepted(reply)) throw reply
      const choice = addPiece(noTemplate(), { template: reply.data })
      if (!choice.template) throw incompleteText
      Object.assign(form, choice)
    } catch (failure) {
      step.value = asked
      void tellFailure(failure)
    }
  }
  const findTemplate = () =>
    templateRun.start(question('创建小说将消耗500字符，用于AI智能生成模板设定，确定继续吗？'), chooseTemplate)

  async function confirmIdea() {
    const { idea } = form
    const isFine = passes([[idea.length < 3, '请输入至少3个字符的创作思路'], isClean('创作思路', idea)])
    if (!isFine || !(await passesAudit([idea])) || !isWanted()) return
    picksTemplate.value = false
    void findTemplate()
  }

  function fillInTemplate() {
    picksTemplate.value = true
    step.value = 'template'
  }

  /** What the service writes keeps the category that it chose itself. */
  function takeTemplate(choice: TemplateChoice | null) {
    if (choice) Object.assign(form, choice, { category: form.category })
  }

  function confirmTemplate() {
    if (passes([[!form.template, '请先选择模板']])) goOn()
  }

  function nameStory() {
    const { story_background, main_plot } = story
    const about = { story_background, main_plot }
    return titleRun.start(question('AI生成小说标题将消耗20字包，确定继续吗？'), () =>
      generateTitle(form, { about, emptyText: '生成失败，请重试' }).catch((failure) => tellFailure(failure)),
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
    const texts = [form.idea, form.title, form.author_name, story.story_background, story.main_plot]
    const isBegun = form.template !== null || hasPeople(story) || texts.some((text) => text.trim())
    if (isOver.value || !isBegun) return null
    return {
      step: lastingStep(),
      form: cover.isUnsent.value ? { ...form, cover_image: '' } : form,
      story: shortStory.lasting.value,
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
    picksTemplate,
    isOver,
    unsaved,
    open,
    giveUp: () => void (isGivenUp.value = true),
    choosingTemplate: templateRun.running,
    naming: titleRun.running,
    shortStory,
    cover,
    creating,
    createdId,
    confirmIdea,
    fillInTemplate,
    findTemplate,
    takeTemplate,
    confirmTemplate,
    nameStory,
    createStory,
  }
}

export type StoryWizard = ReturnType<typeof useStoryWizard>
