import { promiseTimeout } from '@vueuse/core'
import { reactive, ref } from 'vue'
import { creationRefusalWords } from '@/api/failure-words'
import type { Novel } from '@/api/records/novel'
import type { Id } from '@/api/records/reply'
import { accepted, recordIn, replyText } from '@/api/replies'
import { createOnce } from '@/components/creation/create-once'
import { creationErrorText } from '@/components/creation/creation-error'
import {
  emptyCreationForm,
  type CreationForm,
  type TemplateChoice,
} from '@/components/creation/creation-form'
import { generateTemplate, generateTitle } from '@/components/creation/generations'
import { useCover } from '@/components/cover/useCover'
import { usePaidRun } from '@/composables/usePaidRun'
import { useStillWanted } from '@/composables/useStillWanted'
import { showToast } from '@/platform/dialogs'
import { navigateTo } from '@/platform/pages'
import { tellFailedRun } from '@/shell/failed-run'
import { containsSensitiveText } from '@/shell/text-checks'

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

export const lastStep = 7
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

const longNovel = (form: CreationForm) => ({
  title: form.title,
  author_name: form.author_name,
  template_id: form.template_id,
  template_data: form.template_data,
  idea: form.idea,
  gender: form.gender,
  category: form.category,
  sub_category: form.subCategory,
  cover_image: form.cover_image,
  is_short: 0,
  target_words: 20_000,
  story_background: '',
  main_plot: '',
  protagonists: [],
  supportings: [],
})

/** A new work from the idea to the first look at it. Belongs to one opening of the drawer: the next has its own. */
export function useCreation(drawer: DrawerFrame) {
  const creationForm = reactive(emptyCreationForm())
  const creationType = ref<'' | 'long' | 'short'>('')
  const creationStep = ref(0)
  const createdId = ref<Id | null>(null)
  const creating = ref(false)
  const isWanted = useStillWanted(drawer.isShown)
  const templateRun = usePaidRun(isWanted)
  const titleRun = usePaidRun(isWanted)
  const createNovel = createOnce(drawer.worksBefore)

  async function handleCreationError(error: unknown) {
    const message = creationErrorText(error)
    const told = await tellFailedRun({ message, words: creationRefusalWords, isWanted, say: showToast })
    if (told === 'purchase') drawer.close({ kept: true })
  }

  const cover = useCover({
    form: creationForm,
    onStep: (step) => (creationStep.value = step === 'choice' ? 5 : 6),
    onError: handleCreationError,
    isWanted,
  })

  /** Says what is wrong first, if anything; true when the author may go on. */
  function passes(checks: [isWrong: boolean, text: string][]) {
    const wrong = checks.find(([isWrong]) => isWrong)
    if (wrong) showToast(wrong[1])
    return !wrong
  }

  const askForTemplate = (question: { title: string; text: string }) =>
    templateRun.start(question, async () => {
      creationStep.value = 3
      await promiseTimeout(untilStepIsSeen)
      if (isWanted()) await generateTemplate(creationForm).catch(handleCreationError)
    })

  function confirmIdea() {
    const { idea } = creationForm
    const isReady = passes([
      [idea.length < 3, '请填写创作思路'],
      [containsSensitiveText(idea), '创作思路包含敏感词汇，请重新输入'],
    ])
    if (isReady) void askForTemplate(questions.first)
  }

  async function pickTemplate() {
    const choice = await drawer.pickTemplate()
    if (!choice || !isWanted()) return
    Object.assign(creationForm, choice)
    creationStep.value = 3
  }

  function confirmTemplate() {
    if (passes([[!creationForm.template, '请先生成或选择模板']])) creationStep.value = 4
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
    const { title, author_name } = creationForm
    const isReady = passes([
      [!title.trim(), '请输入小说名称'],
      [containsSensitiveText(title), '小说名称包含敏感词汇，请重新输入'],
      [!author_name.trim(), '请输入作者名称'],
      [containsSensitiveText(author_name), '作者名称包含敏感词汇，请重新输入'],
    ])
    if (isReady) creationStep.value = 5
  }

  async function createWork() {
    const isReady = passes([
      [!creationForm.title.trim(), '请输入小说名称'],
      [!creationForm.author_name.trim(), '请输入作者名称'],
      [!creationForm.template_id, '请选择模板'],
    ])
    if (!isReady || creating.value) return
    creating.value = true
    try {
      const reply = await createNovel(longNovel(creationForm))
      if (!accepted(reply)) return showToast(replyText(reply, '创建失败'))
      const { novel_id, id } = recordIn(reply.data)
      createdId.value = novel_id ?? id ?? null
      creationStep.value = lastStep
    } catch {
      showToast('创建失败，请重试')
    } finally {
      creating.value = false
      // It may have been created after all.
      if (!isWanted()) drawer.reloadWorks()
    }
  }

  function openOutline() {
    drawer.close()
    if (createdId.value !== null)
      void navigateTo('/pages/novel-detail/novel-detail', { id: createdId.value, tab: 'outline' })
  }

  return {
    creationForm,
    creationType,
    creationStep,
    creating,
    cover,
    templateRunning: templateRun.running,
    titleRunning: titleRun.running,
    confirmIdea,
    regenerateTemplate: () => askForTemplate(questions.again),
    pickTemplate,
    confirmTemplate,
    nameWork,
    confirmInfo,
    createWork,
    openOutline,
    close: () => drawer.close(),
  }
}

export type Creation = ReturnType<typeof useCreation>
