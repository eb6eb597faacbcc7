import { computed, reactive, ref } from 'vue'
import { convertToFriendlyMessage } from '@/api'
import { creationRefusalKeywords } from '@/api/failure-keywords'
import type { IsWanted } from '@/api/quote'
import { isHttpStatusText } from '@/api/replies'
import { sensitiveTextCheck, checkOrToast } from '@/components/creation/checks'
import { creationErrorText } from '@/components/creation/creation-error'
import {
  emptyCreationForm,
  workFields,
  type CreationForm,
  type TemplateChoice,
} from '@/components/creation/creation-form'
import { confirmTemplateChange } from '@/components/creation/template-choice'
import { useTemplateAndTitle } from '@/components/creation/useTemplateAndTitle'
import { useNewWork } from '@/components/creation/useNewWork'
import { isWorthKeeping } from '@/components/creation/worth-keeping'
import { showToast } from '@/platform/dialogs'
import { navigateTo } from '@/platform/pages'
import { reportFailedRun } from '@/shell/report-failed-run'
import { redirectToPurchase } from '@/shell/purchase-prompts'
import { useNovelCover } from './useNovelCover'

export type Step = 'type' | 'audience' | 'idea' | 'template' | 'info' | 'cover' | 'result' | 'done'

/** The unfinished novel as it is stored on the device. */
export interface Draft {
  form: CreationForm
  step: Step
}

function newWorkFailureText(failure: any) {
  const message = String(convertToFriendlyMessage(failure?.message) || '')
  return isHttpStatusText(message) || !message ? '创建失败，请重试' : `创建失败:${message}`
}

/**
 * State of the wizard that creates a novel. It lives on after its page has closed, since users who run out of credits
 * are sent to another page to buy some.
 */
export function useNovelCreation(draft: Partial<Draft> | null) {
  const novelCreateForm = reactive<CreationForm>({
    ...emptyCreationForm(),
    gender: 'male',
    ...draft?.form,
  })
  const workType = ref<'' | 'long' | 'short'>('')
  const step = ref<Step>(draft?.step ?? 'type')
  /** If false, AI chooses the template. */
  const isTemplateManual = ref(false)
  const hasGeneratedTitle = ref(false)
  const isGivenUp = ref(false)
  const isOver = computed(() => isGivenUp.value || step.value === 'done')
  let isPageOpen: IsWanted = () => false
  const isWanted = () => isPageOpen() && !isGivenUp.value

  const handleNovelCreateError = (error: unknown) =>
    reportFailedRun({
      message: creationErrorText(error),
      purchaseKeywords: creationRefusalKeywords,
      isWanted,
      showMessage: showToast,
      offerPurchase: (purchase) => redirectToPurchase(purchase, isWanted),
    })

  const templateAndTitle = useTemplateAndTitle(novelCreateForm, {
    isWanted,
    onError: handleNovelCreateError,
    dialogTitles: { template: '提示', workTitle: '提示' },
    confirmText: '确定',
  })
  const cover = useNovelCover({
    form: novelCreateForm,
    showStep: (coverStep) => (step.value = coverStep === 'choice' ? 'cover' : 'result'),
    onError: handleNovelCreateError,
    isWanted,
  })
  const { creating, createdId, create } = useNewWork(newWorkFailureText)

  function confirmType() {
    if (workType.value === 'long') step.value = 'audience'
    else void navigateTo('/pages/short-story-create/short-story-create')
  }

  function buyTemplate() {
    if (!checkOrToast([sensitiveTextCheck('创作思路', novelCreateForm.idea)])) return
    templateAndTitle.generateTemplate(() => {
      isTemplateManual.value = false
      step.value = 'template'
    })
  }

  function openTemplateChoice() {
    if (!checkOrToast([[!novelCreateForm.idea.trim(), '思路不得为空']])) return
    isTemplateManual.value = true
    step.value = 'template'
  }

  async function applyTemplate(choice: TemplateChoice | null) {
    if (!choice) return
    const hasTemplate = Object.keys(novelCreateForm.template_data).length > 0
    if (hasTemplate && !(await confirmTemplateChange())) return
    const subCategory = choice.subCategory || choice.template?.name || ''
    Object.assign(novelCreateForm, choice, { subCategory })
  }

  async function createWork() {
    const { title, author_name, idea, template_id, category, subCategory } = novelCreateForm
    const isReady = checkOrToast([
      [![title, author_name, idea].every((text) => text.trim()) || !template_id, '请填写所有必填项'],
      sensitiveTextCheck('小说名称', title),
      sensitiveTextCheck('作者名称', author_name),
    ])
    if (isReady && (await create({ ...workFields(novelCreateForm), category, subCategory })))
      step.value = 'done'
  }

  /** The data to store on the device; null if there is nothing to lose. */
  const unsavedDraft = computed<Draft | null>(() => {
    if (isOver.value || !isWorthKeeping(novelCreateForm)) return null
    // After a restart of the app, a cover that was still being drawn would not arrive. The wizard then opens on the
    // step where the user can request it again.
    const isWaiting = step.value === 'result' && !cover.chosenUrl.value
    return { form: novelCreateForm, step: isWaiting ? 'cover' : step.value }
  })

  function open(isOpen: IsWanted) {
    isPageOpen = isOpen
    if (!unsavedDraft.value) step.value = 'type'
  }

  return {
    novelCreateForm,
    workType,
    step,
    isTemplateManual,
    hasGeneratedTitle,
    creating,
    createdId,
    isOver,
    unsavedDraft,
    ...templateAndTitle,
    cover,
    open,
    giveUp: () => void (isGivenUp.value = true),
    confirmType,
    buyTemplate,
    openTemplateChoice,
    applyTemplate,
    generateTitle: () => templateAndTitle.generateWorkTitle(() => (hasGeneratedTitle.value = true)),
    createWork,
  }
}

export type NovelCreation = ReturnType<typeof useNovelCreation>
