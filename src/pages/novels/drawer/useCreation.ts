import { computed, reactive, ref } from 'vue'
import { refusalReason } from '@/api/outcomes'
import { creationRefusalKeywords, shortStoryCastRefusalKeywords } from '@/api/failure-keywords'
import type { IsWanted } from '@/api/quote'
import { sensitiveTextCheck, namingChecks, checkOrToast } from '@/components/creation/checks'
import { creationErrorText } from '@/components/creation/creation-error'
import {
  emptyCreationForm,
  type CreationForm,
  type TemplateChoice,
} from '@/components/creation/creation-form'
import { useFlow, type CreationStep, type CreationType } from '@/components/creation/flow'
import type { ShortStoryForm } from '@/components/creation/story/short-story'
import { useShortStory } from '@/components/creation/story/useShortStory'
import { confirmTemplateChange, isFilledIn } from '@/components/creation/template-choice'
import { useTemplateAndTitle } from '@/components/creation/useTemplateAndTitle'
import { useNewWork } from '@/components/creation/useNewWork'
import { isWorthKeeping } from '@/components/creation/worth-keeping'
import { useWizardVisibility } from '@/composables/useWizardVisibility'
import { showToast } from '@/platform/dialogs'
import { navigateTo } from '@/platform/pages'
import { reportFailedRun } from '@/shell/report-failed-run'
import { storyRules } from './story-rules'
import { useCover } from './useCover'
import { workTypes } from './work-types'

/** The unfinished work as it is stored on the device. */
interface Draft {
  creationType: CreationType | ''
  creationStep: CreationStep
  creationForm: CreationForm
  shortStoryForm: ShortStoryForm
}

/**
 * State of the wizard that creates a novel or a short story. It lives on after its drawer has closed, since the
 * drawer also closes when users run out of credits and are offered to buy some.
 */
export function useCreation(draft: Partial<Draft> | null) {
  const creationForm = reactive({ ...emptyCreationForm(), ...draft?.creationForm })
  const creationType = ref(draft?.creationType ?? '')
  const flow = useFlow(creationType, draft?.creationStep)
  const { creationStep, goOn } = flow
  const { creating, createdId, create } = useNewWork((failure) =>
    refusalReason(failure, workTypes[creationType.value || 'long'].failedText),
  )

  const {
    isOpened,
    isGivenUp,
    open,
    close: closeCreationDrawer,
    giveUp,
    isVisible: isWanted,
  } = useWizardVisibility()
  const isOver = computed(() => isGivenUp.value || creationStep.value === 'done')

  async function handleCreationError(
    error: unknown,
    { purchaseKeywords = creationRefusalKeywords, fallback = '' } = {},
  ) {
    const message = creationErrorText(error, fallback || undefined)
    if (
      (await reportFailedRun({ message, purchaseKeywords, isWanted, showMessage: showToast })) === 'purchase'
    )
      closeCreationDrawer()
  }

  const { generateTemplate, regenerateTemplate, generateWorkTitle, ...runningFlags } = useTemplateAndTitle(
    creationForm,
    {
      isWanted,
      onError: (error) => handleCreationError(error),
      dialogTitles: { template: '确认创建', workTitle: '确认生成' },
    },
  )
  const cover = useCover({
    form: creationForm,
    showStep: (step) => (creationStep.value = step === 'choice' ? 'cover' : 'result'),
    onError: handleCreationError,
    isWanted,
  })
  const castFailure = { purchaseKeywords: shortStoryCastRefusalKeywords, fallback: '生成失败' }
  const shortStory = useShortStory(
    draft?.shortStoryForm,
    {
      creationForm,
      creationStep,
      goOn,
      isWanted,
      reportFailure: (failure, step) =>
        handleCreationError(failure, step === 'cast' ? castFailure : undefined),
    },
    storyRules,
  )

  /**
   * Opens the drawer. If AI could not write the template, for example because the user had too few credits, the
   * template step is empty. The idea step then opens instead, where the user can try again.
   */
  function openDrawer(isPageOpen: IsWanted) {
    const isStuck =
      creationStep.value === 'template' && !creationForm.template && !runningFlags.generatingTemplate.value
    if (isStuck) creationStep.value = 'idea'
    open(isPageOpen)
  }

  function buyTemplate() {
    const { idea } = creationForm
    if (checkOrToast([[idea.length < 3, '请填写创作思路'], sensitiveTextCheck('创作思路', idea)]))
      generateTemplate(() => (creationStep.value = 'template'))
  }

  async function applyTemplate(choice: TemplateChoice | null) {
    if (!choice || (isFilledIn(creationForm) && !(await confirmTemplateChange())) || !isWanted()) return
    Object.assign(creationForm, choice)
    creationStep.value = 'template'
  }

  function confirmTemplate() {
    if (checkOrToast([[!creationForm.template, '请先生成或选择模板']])) goOn()
  }

  function confirmInfo() {
    if (checkOrToast(namingChecks(creationForm))) goOn()
  }

  async function createWork() {
    const { checks, body } = workTypes[creationType.value || 'long']
    const { shortStoryForm } = shortStory
    if (!checkOrToast(checks(creationForm, shortStoryForm))) return
    if (await create(body(creationForm, shortStoryForm))) creationStep.value = 'done'
  }

  /** Opens the new work. A novel opens on its outline tab, because the outline is written before the chapters. */
  function openWork() {
    closeCreationDrawer()
    const id = createdId.value
    if (creationType.value === 'short') void navigateTo('/pages/short-story/short-story', { id })
    else void navigateTo('/pages/novel-detail/novel-detail', { id, tab: 'outline' })
  }

  /** The data to store on the device; null if there is nothing to lose. */
  const unsavedDraft = computed<Draft | null>(() => {
    if (isOver.value || !isWorthKeeping(creationForm, shortStory.shortStoryForm)) return null
    // After a restart of the app, a cover that was still being drawn would not arrive. The wizard then opens on the
    // step where the user can request it again.
    const isWaiting = creationStep.value === 'result' && !cover.chosenUrl.value
    return {
      creationType: creationType.value,
      creationStep: isWaiting ? 'cover' : creationStep.value,
      creationForm,
      shortStoryForm: shortStory.draftToStore.value,
    }
  })

  /** Closes the drawer and keeps what the user has entered. If there is nothing worth keeping, ends the creation. */
  const closeAndKeepDraft = () => (unsavedDraft.value ? closeCreationDrawer() : giveUp())

  return {
    ...flow,
    ...runningFlags,
    isOpened,
    isOver,
    open: openDrawer,
    closeCreationDrawer,
    giveUp,
    closeAndKeepDraft,
    unsavedDraft,
    creationForm,
    creationType,
    creating,
    cover,
    shortStory,
    buyTemplate,
    regenerateTemplate,
    applyTemplate,
    confirmTemplate,
    generateTitle: () =>
      generateWorkTitle(() => isWanted() && showToast({ title: '生成成功', icon: 'success' })),
    confirmInfo,
    createWork,
    openWork,
  }
}

export type Creation = ReturnType<typeof useCreation>
