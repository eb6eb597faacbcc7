import { reactive, ref } from 'vue'
import { creationRefusalWords } from '@/api/failure-words'
import type { Novel } from '@/api/records/novel'
import { isClean, passes } from '@/components/creation/checks'
import { creationErrorText } from '@/components/creation/creation-error'
import { emptyCreationForm, type TemplateChoice } from '@/components/creation/creation-form'
import { useCreationRuns } from '@/components/creation/useCreationRuns'
import { useNewWork } from '@/components/creation/useNewWork'
import { useCover } from '@/components/cover/useCover'
import { useStillWanted } from '@/composables/useStillWanted'
import { showToast } from '@/platform/dialogs'
import { navigateTo } from '@/platform/pages'
import { tellFailedRun } from '@/shell/failed-run'
import { useFlow, type CreationType } from './flow'
import { useShortStory } from './short/useShortStory'
import { namingChecks, works } from './works'

/** The drawer that one creation stands in. */
export interface DrawerFrame {
  isShown(): boolean
  /** What was written is there again at the next opening when it is `kept`. */
  close(options?: { kept: boolean }): void
  reloadWorks(): void
  pickTemplate(): Promise<TemplateChoice | null>
  /** Null until they have been loaded. */
  worksBefore(): Novel[] | null
}

/** A new work from the idea to the first look at it. Belongs to one opening of the drawer: the next has its own. */
export function useCreation(drawer: DrawerFrame) {
  const creationForm = reactive(emptyCreationForm())
  const creationType = ref<'' | CreationType>('')
  const flow = useFlow(creationType)
  const { creationStep, goOn } = flow
  const isWanted = useStillWanted(drawer.isShown)
  const { creating, createdId, create } = useNewWork({
    worksBefore: drawer.worksBefore,
    failedText: () => works[creationType.value || 'long'].failed,
  })

  async function handleCreationError(error: unknown, { words = creationRefusalWords, fallback = '' } = {}) {
    const message = creationErrorText(error, fallback || undefined)
    const told = await tellFailedRun({ message, words, isWanted, say: showToast })
    if (told === 'purchase') drawer.close({ kept: true })
  }

  const { findTemplate, nameWork, ...runs } = useCreationRuns(creationForm, {
    isWanted,
    onError: handleCreationError,
    titles: { template: '确认创建', name: '确认生成' },
  })
  const cover = useCover({
    form: creationForm,
    onStep: (step) => (creationStep.value = step === 'choice' ? 'cover' : 'result'),
    onError: handleCreationError,
    isWanted,
  })
  const shortStory = useShortStory({
    creationForm,
    creationStep,
    goOn,
    isWanted,
    tellFailure: handleCreationError,
  })

  function confirmIdea() {
    const { idea } = creationForm
    if (passes([[idea.length < 3, '请填写创作思路'], isClean('创作思路', idea)]))
      void findTemplate(() => (creationStep.value = 'template'))
  }

  async function pickTemplate() {
    const choice = await drawer.pickTemplate()
    if (!choice || !isWanted()) return
    Object.assign(creationForm, choice)
    creationStep.value = 'template'
  }

  function confirmTemplate() {
    if (passes([[!creationForm.template, '请先生成或选择模板']])) goOn()
  }

  function confirmInfo() {
    if (passes(namingChecks(creationForm))) goOn()
  }

  async function createWork() {
    const { checks, body } = works[creationType.value || 'long']
    const { shortStoryForm } = shortStory
    if (!passes(checks(creationForm, shortStoryForm))) return
    if (await create(body(creationForm, shortStoryForm))) creationStep.value = 'done'
    // It may have been created after all.
    if (!isWanted()) drawer.reloadWorks()
  }

  /** The way into the new work: a novel begins with its outline. */
  function openWork() {
    drawer.close()
    const id = createdId.value
    if (creationType.value === 'short') void navigateTo('/pages/short-story/short-story', { id })
    else void navigateTo('/pages/novel-detail/novel-detail', { id, tab: 'outline' })
  }

  return {
    ...flow,
    creationForm,
    creationType,
    creating,
    cover,
    shortStory,
    ...runs,
    confirmIdea,
    pickTemplate,
    confirmTemplate,
    nameWork: () => nameWork(() => isWanted() && showToast({ title: '生成成功', icon: 'success' })),
    confirmInfo,
    createWork,
    openWork,
    close: () => drawer.close(),
  }
}

export type Creation = ReturnType<typeof useCreation>
