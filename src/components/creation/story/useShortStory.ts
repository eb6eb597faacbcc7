import { computed, reactive, ref, toRef, type Ref } from 'vue'
import { api } from '@/api'
import { incompleteResultText } from '@/api/failure-keywords'
import type { RequestTracker, IsWanted } from '@/api/quote'
import type { PlannedRelation } from '@/api/records/character'
import { isSuccess } from '@/api/replies'
import { sendConfirmedRequest } from '@/composables/send-paid-request'
import { createPaidRequest } from '@/composables/create-paid-request'
import { draftStoreIn } from '@/composables/draft-store'
import { showToast } from '@/platform/dialogs'
import type { CreationForm } from '../creation-form'
import type { CreationStep, StoryStep } from '../flow'
import { useMadeByAi } from '../useMadeByAi'
import { useLiveText, type LiveText } from '../useLiveText'
import { hasCharacters, readCast, attachPlotRelationships, withoutRelations } from './cast'
import { emptyShortStory, type ShortStoryForm } from './short-story'
import { useNextAction, type NextAction } from './useNextAction'

interface Creation {
  creationForm: CreationForm
  creationStep: Ref<CreationStep>
  goOn: () => void
  isWanted: IsWanted
  /** `step` is the wizard step whose text or characters could not be generated. */
  reportFailure: (failure: unknown, step: StoryStep) => unknown
}

/** What differs between the two wizards that create a short story. */
export interface StoryRules {
  /**
   * The length of the story if the user has not entered one. Used when AI writes the background, but not for the
   * plot.
   */
  defaultLength?: number
  lengthProblem: string
  /** For each step, the text of the dialog in which the user agrees to the price of generating the next step. */
  priceQuestions: Record<Exclude<StoryStep, 'plot'>, string>
  confirmText?: string
  /** The step that opens if the characters could not be generated. */
  stepAfterFailedCast: StoryStep
  /** Fields to add to every relation that the service returns. */
  extraRelationFields?: Partial<PlannedRelation>
  /** Whether the user can open other steps while AI is writing. */
  canLeaveWhileWriting?: boolean
  /** Whether the user may go on from `step` without the help of AI. Shows a message if something is missing. */
  checkSkip: (step: StoryStep, story: ShortStoryForm) => boolean
}

export const isStoryLength = (words: number | '') => Number(words) >= 6000 && Number(words) <= 100_000
const chapterCountFor = (words: number | '') => Math.ceil(Number.parseInt(String(words), 10) / 2000)

/** State and actions of the four steps that only short stories have: length, background, characters and plot. */
export function useShortStory(
  draft: ShortStoryForm | undefined,
  { creationForm, creationStep, goOn, isWanted, reportFailure }: Creation,
  rules: StoryRules,
) {
  const shortStoryForm = reactive({ ...emptyShortStory(), ...draft })
  const paidRequestFactory = (kind: StoryStep) => () =>
    createPaidRequest({ kind, subject: creationForm.key, isWanted })
  const liveTexts = {
    background: useLiveText(toRef(shortStoryForm, 'story_background'), {
      newPaidRequest: paidRequestFactory('background'),
    }),
    plot: useLiveText(toRef(shortStoryForm, 'main_plot'), { newPaidRequest: paidRequestFactory('plot') }),
  }
  const generatingCast = ref(false)
  const isCastByAi = useMadeByAi(() => hasCharacters(shortStoryForm))
  const isGenerating = computed(
    () => generatingCast.value || liveTexts.background.writing.value || liveTexts.plot.writing.value,
  )

  const workDescription = () => ({
    title: creationForm.title || '短篇小说',
    idea: creationForm.idea,
    category: creationForm.category || '其他',
    template_id: creationForm.template_id || 0,
  })

  /**
   * Opens a step and generates its text. Resolves with the last event of the stream, or with undefined if AI did not
   * finish the text.
   */
  async function write(step: 'background' | 'plot', body: object) {
    creationStep.value = step
    const liveText: LiveText = liveTexts[step]
    const result = await liveText.write(`novel.php?action=generate_${step}&stream=1`, {
      ...workDescription(),
      ...body,
    })
    if (result && 'failure' in result) reportFailure(result.failure || incompleteResultText, step)
    return result && 'finalEvent' in result ? result.finalEvent : undefined
  }

  const wantedLength = () => shortStoryForm.target_words || rules.defaultLength || ''

  function writeBackground() {
    const { template_data } = creationForm
    return write('background', { template_data, chapter_count: chapterCountFor(wantedLength()) })
  }

  async function generateCast() {
    creationStep.value = 'cast'
    generatingCast.value = true
    try {
      const body = { ...workDescription(), background: shortStoryForm.story_background }
      const send = (paidRequest: RequestTracker) => api.generateShortStoryCharacters(body, paidRequest)
      const reply = await sendConfirmedRequest(paidRequestFactory('cast')(), { send })
      if (!isSuccess(reply)) throw reply
      const cast = readCast(reply.data)
      if (!hasCharacters(cast)) throw new Error(incompleteResultText)
      Object.assign(shortStoryForm, cast)
      isCastByAi.value = true
    } catch (failure: any) {
      creationStep.value = rules.stepAfterFailedCast
      reportFailure(failure?.msg || failure?.error || failure?.message, 'cast')
    } finally {
      generatingCast.value = false
    }
  }

  async function writePlot() {
    const { target_words, story_background } = shortStoryForm
    const finalEvent = await write('plot', {
      chapter_count: chapterCountFor(target_words),
      background: story_background,
      ...withoutRelations(shortStoryForm),
    })
    if (finalEvent)
      Object.assign(
        shortStoryForm,
        attachPlotRelationships(
          withoutRelations(shortStoryForm),
          finalEvent.relationships,
          rules.extraRelationFields,
        ),
      )
    else if (creationStep.value === 'plot') creationStep.value = 'cast'
  }

  const nextActions: Record<StoryStep, NextAction & { running?: Readonly<Ref<boolean>> }> = {
    length: {
      label: '下一步：生成故事背景',
      isReady: () => isStoryLength(wantedLength()),
      problem: rules.lengthProblem,
      priceQuestion: rules.priceQuestions.length,
      replacesContent: () => shortStoryForm.story_background.trim() !== '',
      newPaidRequest: paidRequestFactory('background'),
      run: writeBackground,
      running: liveTexts.background.writing,
    },
    background: {
      label: '下一步：生成角色',
      isReady: () => shortStoryForm.story_background.trim() !== '',
      problem: '请先填写故事背景',
      priceQuestion: rules.priceQuestions.background,
      replacesContent: () => hasCharacters(shortStoryForm),
      newPaidRequest: paidRequestFactory('cast'),
      run: generateCast,
      running: generatingCast,
    },
    cast: {
      label: '下一步：生成情节',
      isReady: () => shortStoryForm.protagonists.length > 0,
      problem: '请先添加主角',
      priceQuestion: rules.priceQuestions.cast,
      replacesContent: () => shortStoryForm.main_plot.trim() !== '',
      newPaidRequest: paidRequestFactory('plot'),
      run: writePlot,
      running: liveTexts.plot.writing,
    },
    plot: {
      label: '下一步：命名',
      isReady: () => shortStoryForm.main_plot.trim() !== '',
      problem: '',
      run: goOn,
    },
  }
  /**
   * The current step. The type is narrowed to the four story steps, because this value is only used while one of them
   * is open.
   */
  const step = computed(() => creationStep.value as StoryStep)
  /** Whether AI is already generating the content of the next step. The main button then only opens that step. */
  const isNextRunning = computed(() =>
    Boolean(rules.canLeaveWhileWriting && nextActions[step.value]?.running?.value),
  )
  const nextAction = computed<NextAction>(() => {
    const action = nextActions[step.value]
    return isNextRunning.value ? { label: action.label, isReady: () => true, problem: '', run: goOn } : action
  })

  /**
   * The form as it is stored on the device. While AI is writing a new version of a text, the previous version is
   * stored.
   */
  const draftToStore = computed<ShortStoryForm>(() => ({
    ...shortStoryForm,
    story_background: liveTexts.background.textToStore.value,
    main_plot: liveTexts.plot.textToStore.value,
  }))

  return {
    shortStoryForm,
    characterDrafts: draftStoreIn(creationForm.typed),
    draftToStore,
    liveTexts,
    generatingCast,
    isCastByAi,
    step,
    /** While this is true, the user cannot open another step. */
    busy: computed(() => isGenerating.value && !rules.canLeaveWhileWriting),
    isNextBlocked: computed(() => isGenerating.value && !isNextRunning.value),
    nextAction,
    runNextAction: useNextAction({
      nextAction: () => nextAction.value,
      isWanted,
      showProblem: showToast,
      confirmText: rules.confirmText,
    }),
    skip: () => {
      if (rules.checkSkip(step.value, shortStoryForm)) goOn()
    },
  }
}

export type ShortStory = ReturnType<typeof useShortStory>
