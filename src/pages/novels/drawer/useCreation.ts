import { promiseTimeout } from '@vueuse/core'
import { reactive, ref } from 'vue'
import { creationRefusalWords } from '@/api/failure-words'
import type { Novel } from '@/api/records/novel'
import type { Id } from '@/api/records/reply'
import { accepted, replyText } from '@/api/replies'
import { createOnce } from '@/components/creation/create-once'
import { creationErrorText } from '@/components/creation/creation-error'
import { emptyCreationForm, type TemplateChoice } from '@/components/creation/creation-form'
import { generateTemplate, generateTitle } from '@/components/creation/generations'
import { createdIdIn } from '@/components/creation/send-once'
import { useCover } from '@/components/cover/useCover'
import { usePaidRun } from '@/composables/usePaidRun'
import { useStillWanted } from '@/composables/useStillWanted'
import { showToast } from '@/platform/dialogs'
import { navigateTo } from '@/platform/pages'
import { tellFailedRun } from '@/shell/failed-run'
import { useFlow, type CreationType } from './flow'
import { useShortStory } from './short/useShortStory'
import { isClean, namingChecks, passes, works } from './works'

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

const untilStepIsSeen = 300

const questions = {
  first: {
    title: '确认创建',
    text: '创建小说将消耗500字符，用于AI智能生成模板设定，确定继续吗？',
  },
  again: {
    title: '确认重新生成',
    text: '重新生成将再次消耗500字符，用于AI重新生成模板设定，确定继续吗？',
  },
  title: { title: '确认生成', text: '生成小说名称将消耗20字包，确定继续吗？' },
}

/** A new work from the idea to the first look at it. Belongs to one opening of the drawer: the next has its own. */
export function useCreation(drawer: DrawerFrame) {
  const creationForm = reactive(emptyCreationForm())
  const creationType = ref<'' | CreationType>('')
  const flow = useFlow(creationType)
  const { creationStep, goOn } = flow
  const createdId = ref<Id | null>(null)
  const creating = ref(false)
  const isWanted = useStillWanted(drawer.isShown)
  const templateRun = usePaidRun(isWanted)
  const titleRun = usePaidRun(isWanted)
  const createNovel = createOnce(drawer.worksBefore)

  async function handleCreationError(error: unknown, { words = creationRefusalWords, fallback = '' } = {}) {
    const message = creationErrorText(error, fallback || undefined)
    const told = await tellFailedRun({ message, words, isWanted, say: showToast })
    if (told === 'purchase') drawer.close({ kept: true })
  }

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

  const askForTemplate = (question: { title: string; text: string }) =>
    templateRun.start(question, async () => {
      creationStep.value = 'template'
      await promiseTimeout(untilStepIsSeen)
      if (isWanted()) await generateTemplate(creationForm).catch(handleCreationError)
    })

  function confirmIdea() {
    const { idea } = creationForm
    if (passes([[idea.length < 3, '请填写创作思路'], isClean('创作思路', idea)]))
      void askForTemplate(questions.first)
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

  function nameWork() {
    const isReady = passes([
      [!creationForm.idea, '请先填写创作思路'],
      [!creationForm.template_id, '请先选择模板'],
    ])
    if (!isReady) return
    void titleRun.start(questions.title, async () => {
      try {
        await generateTitle(creationForm)
        if (isWanted()) showToast({ title: '生成成功', icon: 'success' })
      } catch (failure) {
        await handleCreationError(failure)
      }
    })
  }

  function confirmInfo() {
    if (passes(namingChecks(creationForm))) goOn()
  }

  async function createWork() {
    const { checks, body, failed } = works[creationType.value || 'long']
    const { shortStoryForm } = shortStory
    if (creating.value || !passes(checks(creationForm, shortStoryForm))) return
    creating.value = true
    try {
      const reply = await createNovel(body(creationForm, shortStoryForm))
      createdId.value = createdIdIn(reply)
      if (!accepted(reply)) showToast(replyText(reply, '创建失败'))
      else if (createdId.value === null) showToast('创建成功但获取ID失败')
      else creationStep.value = 'done'
    } catch {
      showToast(failed)
    } finally {
      creating.value = false
      // It may have been created after all.
      if (!isWanted()) drawer.reloadWorks()
    }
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
    templateRunning: templateRun.running,
    titleRunning: titleRun.running,
    confirmIdea,
    regenerateTemplate: () => askForTemplate(questions.again),
    pickTemplate,
    confirmTemplate,
    nameWork,
    confirmInfo,
    createWork,
    openWork,
    close: () => drawer.close(),
  }
}

export type Creation = ReturnType<typeof useCreation>
