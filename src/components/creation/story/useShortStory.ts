import { computed, reactive, ref, toRef, type Ref } from 'vue'
import { api } from '@/api'
import { incompleteText } from '@/api/failure-keywords'
import type { TrackedRequest, StillWanted } from '@/api/quote'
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
import { hasCharacters, readCast, withRelations, withoutRelations } from './cast'
import { emptyShortStory, type ShortStoryForm } from './short-story'
import { useNextAction, type NextAction } from './useNextAction'

interface Creation {
  creationForm: CreationForm
  creationStep: Ref<CreationStep>
  goOn: () => void
  isWanted: StillWanted
  /** `step` is the one that the failed run was for. */
  reportFailure: (failure: unknown, step: StoryStep) => unknown
}

/** In what the wizards that lead to a short story differ. */
export interface StoryRules {
  /** Of a story whose author names no length. */
  defaultLength?: number
  lengthProblem: string
  /** The questions before the runs, by the step on which they are asked. */
  priceQuestions: Record<Exclude<StoryStep, 'plot'>, string>
  confirmText?: string
  /** Where an author stands whose characters did not come. */
  stepAfterFailedCast: StoryStep
  /** What each relation has besides what the service says of it. */
  extraRelationFields?: Partial<PlannedRelation>
  /** The author may look at other steps while something is written. */
  canLeaveWhileWriting?: boolean
  /** On to what the author has written elsewhere; says itself why not. */
  checkSkip: (step: StoryStep, story: ShortStoryForm) => boolean
}

export const isStoryLength = (words: number | '') => Number(words) >= 6000 && Number(words) <= 100_000
const chaptersIn = (words: number | '') => Math.ceil(Number.parseInt(String(words), 10) / 2000)

/** What a short story has before its name: a length, a background, characters and a plot. Each run opens its own step. */
export function useShortStory(
  draft: ShortStoryForm | undefined,
  { creationForm, creationStep, goOn, isWanted, reportFailure }: Creation,
  rules: StoryRules,
) {
  const shortStoryForm = reactive({ ...emptyShortStory(), ...draft })
  const orderOf = (kind: StoryStep) => () => createPaidRequest({ kind, subject: creationForm.key, isWanted })
  const texts = {
    background: useLiveText(toRef(shortStoryForm, 'story_background'), {
      newPaidRequest: orderOf('background'),
    }),
    plot: useLiveText(toRef(shortStoryForm, 'main_plot'), { newPaidRequest: orderOf('plot') }),
  }
  const inventing = ref(false)
  const isCastByAi = useMadeByAi(() => hasCharacters(shortStoryForm))
  const running = computed(
    () => inventing.value || texts.background.writing.value || texts.plot.writing.value,
  )

  const aboutWork = () => ({
    title: creationForm.title || '短篇小说',
    idea: creationForm.idea,
    category: creationForm.category || '其他',
    template_id: creationForm.template_id || 0,
  })

  /** Resolves with what the service says at the end of the text; with nothing when there is none. */
  async function write(step: 'background' | 'plot', body: object) {
    creationStep.value = step
    const text: LiveText = texts[step]
    const result = await text.write(`novel.php?action=generate_${step}&stream=1`, { ...aboutWork(), ...body })
    if (result && 'failure' in result) reportFailure(result.failure || incompleteText, step)
    return result && 'done' in result ? result.done : undefined
  }

  const wantedLength = () => shortStoryForm.target_words || rules.defaultLength || ''

  function writeBackground() {
    const { template_data } = creationForm
    return write('background', { template_data, chapter_count: chaptersIn(wantedLength()) })
  }

  async function inventCast() {
    creationStep.value = 'cast'
    inventing.value = true
    try {
      const body = { ...aboutWork(), background: shortStoryForm.story_background }
      const send = (paidRequest: TrackedRequest) => api.generateShortStoryCharacters(body, paidRequest)
      const reply = await sendConfirmedRequest(orderOf('cast')(), { send })
      if (!isSuccess(reply)) throw reply
      const cast = readCast(reply.data)
      if (!hasCharacters(cast)) throw new Error(incompleteText)
      Object.assign(shortStoryForm, cast)
      isCastByAi.value = true
    } catch (failure: any) {
      creationStep.value = rules.stepAfterFailedCast
      reportFailure(failure?.msg || failure?.error || failure?.message, 'cast')
    } finally {
      inventing.value = false
    }
  }

  async function writePlot() {
    const { target_words, story_background } = shortStoryForm
    const done = await write('plot', {
      chapter_count: chaptersIn(target_words),
      background: story_background,
      ...withoutRelations(shortStoryForm),
    })
    if (done)
      Object.assign(
        shortStoryForm,
        withRelations(withoutRelations(shortStoryForm), done.relationships, rules.extraRelationFields),
      )
    else if (creationStep.value === 'plot') creationStep.value = 'cast'
  }

  const ways: Record<StoryStep, NextAction & { running?: Readonly<Ref<boolean>> }> = {
    length: {
      label: '下一步：生成故事背景',
      isReady: () => isStoryLength(wantedLength()),
      problem: rules.lengthProblem,
      priceQuestion: rules.priceQuestions.length,
      newPaidRequest: orderOf('background'),
      run: writeBackground,
      running: texts.background.writing,
    },
    background: {
      label: '下一步：生成角色',
      isReady: () => shortStoryForm.story_background.trim() !== '',
      problem: '请先填写故事背景',
      priceQuestion: rules.priceQuestions.background,
      newPaidRequest: orderOf('cast'),
      run: inventCast,
      running: inventing,
    },
    cast: {
      label: '下一步：生成情节',
      isReady: () => shortStoryForm.protagonists.length > 0,
      problem: '请先添加主角',
      priceQuestion: rules.priceQuestions.cast,
      newPaidRequest: orderOf('plot'),
      run: writePlot,
      running: texts.plot.writing,
    },
    plot: {
      label: '下一步：命名',
      isReady: () => shortStoryForm.main_plot.trim() !== '',
      problem: '',
      run: goOn,
    },
  }
  /** One of these while they are asked for anything. */
  const step = computed(() => creationStep.value as StoryStep)
  /** What the way would begin is being written already: it only leads there. */
  const leadsToRun = computed(() => Boolean(rules.canLeaveWhileWriting && ways[step.value]?.running?.value))
  const way = computed<NextAction>(() => {
    const way = ways[step.value]
    return leadsToRun.value ? { label: way.label, isReady: () => true, problem: '', run: goOn } : way
  })

  /** What is left should a run never end. */
  const draftToStore = computed<ShortStoryForm>(() => ({
    ...shortStoryForm,
    story_background: texts.background.textToStore.value,
    main_plot: texts.plot.textToStore.value,
  }))

  return {
    shortStoryForm,
    typed: draftStoreIn(creationForm.typed),
    draftToStore,
    texts,
    inventing,
    isCastByAi,
    step,
    /** The author has to stay. */
    busy: computed(() => running.value && !rules.canLeaveWhileWriting),
    /** Nothing new can begin. */
    held: computed(() => running.value && !leadsToRun.value),
    way,
    takeWay: useNextAction({
      nextAction: () => way.value,
      isWanted,
      say: showToast,
      confirmText: rules.confirmText,
    }),
    skip: () => void (rules.checkSkip(step.value, shortStoryForm) && goOn()),
  }
}

export type ShortStory = ReturnType<typeof useShortStory>
