import { computed, nextTick, ref, shallowRef } from 'vue'
import { onAppEvent } from '@/platform/events'
import { hideKeyboard } from '@/platform/system'
import { useJob } from './job/useJob'
import { earlierVersionTool, useResult, type ShownResult } from './results/useResult'
import { isForShortStory, lengthOf, scopeOf, useTaskForm, type Subject } from './task/useTaskForm'
import { readsChapters, type TaskKey } from './tools'
import { useRequestRunner } from './useRequestRunner'
import {
  loadHistory,
  workbenchRequest,
  type AssistantHistory,
  type AssistantQuote,
  type DraftVersion,
} from './workbench-client'

interface AssistantHost {
  close(): void
  /** Replaces the whole text in the editor. */
  apply(text: string): void
  /** Writes the whole chapter again with this advice. */
  regenerate(advice: string): void
}

const maxAdviceLength = 12_000

/**
 * The state of the writing assistant for one text: the open view, the form, the task that is running, and its result.
 */
export function useAssistant(subject: Subject, host: AssistantHost) {
  const view = ref<'home' | 'task' | 'result' | 'history'>('home')
  const requestRunner = useRequestRunner()
  const { busy, message } = requestRunner
  const taskForm = useTaskForm(subject)
  const result = useResult(subject)
  const loadedHistory = shallowRef<AssistantHistory>()
  const lastApply = shallowRef<{ before: string; after: string } | null>(null)
  const isShortStory = computed(() => isForShortStory(subject))
  let hasRequestedRegeneration = false
  /**
   * The text in the editor at the moment when a tap outside closed the assistant's sheet. If the editor still
   * contains the same text when the sheet opens again, the sheet shows what it showed before.
   */
  let textWhenClosed: string | null = null

  const job = useJob(scopeOf(subject), requestRunner, (received, { task: key, tool, anchor }) => {
    taskForm.taskKey.value = key
    taskForm.markInstructionsUsed(key)
    showResult({ ...received, text: received.text ?? '', tool, taskKey: key, anchor, fromHistory: false })
  })

  function showResult(shown: ShownResult) {
    result.show(shown)
    view.value = 'result'
  }

  function openTask(key: TaskKey) {
    if (busy.value || !taskForm.tasks.value[key]) return
    job.quotedJob.value = null
    message.value = taskForm.open(key)
    view.value = 'task'
  }

  /**
   * Called when the sheet opens. With a `taskKey`, the sheet shows the form of that task, otherwise the start view.
   * If a tap outside had closed the sheet, it may show the last view again: see `textWhenClosed`.
   */
  function open(taskKey: string) {
    if (busy.value) return
    const keepsLastView = textWhenClosed === subject.draft
    textWhenClosed = null
    if (keepsLastView && !taskKey) return
    if (!keepsLastView) taskForm.discardUsedInstructions()
    view.value = 'home'
    job.quotedJob.value = null
    message.value = ''
    hasRequestedRegeneration = false
    if (taskKey) openTask(taskKey as TaskKey)
  }

  function requestClose(by?: 'button' | 'outside') {
    if (busy.value) return
    if (job.quotedJob.value) return void (job.quotedJob.value = null)
    if (by === 'outside') textWhenClosed = subject.draft
    host.close()
  }

  function goBack() {
    if (busy.value) return
    message.value = ''
    if (view.value === 'result' && result.openCardIndex.value !== null) result.openCardIndex.value = null
    else view.value = view.value === 'result' && result.shownResult.value.fromHistory ? 'history' : 'home'
  }

  function requestQuote() {
    if (job.quotedJob.value || job.pendingJob.value || !taskForm.isReady.value) return
    return requestRunner.run(async () => {
      const anchor = taskForm.requireSelection()
      const quote = await workbenchRequest<AssistantQuote>('quote', {}, taskForm.quoteBody())
      if (!quote?.key) throw new Error()
      taskForm.checkQuote(quote)
      const newJob = {
        key: quote.key,
        tool: taskForm.serviceTool.value,
        task: taskForm.taskKey.value,
        anchor,
      }
      job.quotedJob.value = { quote, job: newJob }
      hideKeyboard()
    }, '正在计算本次字包消耗…')
  }

  function openHistory() {
    view.value = 'history'
    return requestRunner.run(async () => {
      loadedHistory.value = await loadHistory(scopeOf(subject))
    }, '正在读取历史…')
  }
  // The history may have failed to load because the login had expired, so it is loaded again after a login.
  onAppEvent('loginSuccess', () => {
    if (view.value === 'history') void openHistory()
  })

  function openHistoryResult({ operation, result_text, ...past }: AssistantHistory['history'][number]) {
    const key = taskForm.tasks.value[operation as TaskKey] && (operation as TaskKey)
    if (key) taskForm.taskKey.value = key
    showResult({ ...past, text: result_text, tool: operation, taskKey: key, anchor: null, fromHistory: true })
  }

  const openEarlierVersion = (id: string | number) =>
    requestRunner.run(async () => {
      const query = { chapter_id: subject.chapterId, version_id: id }
      const version = await workbenchRequest<DraftVersion>('version', query)
      showResult({ text: version?.body ?? '', tool: earlierVersionTool, anchor: null, fromHistory: true })
    })

  /** Puts the result into the text, unless the user has changed the text since the task was sent. */
  function apply() {
    if (!result.applyMode.value || !result.shownResult.value.text) return
    try {
      const after = result.textWithResult()
      lastApply.value = { before: subject.draft, after }
      result.markApplied()
      host.apply(after)
      requestClose()
    } catch (failure) {
      message.value = (failure as Error).message
    }
  }

  function undoLastApply() {
    if (!lastApply.value) return
    if (subject.draft !== lastApply.value.after) {
      message.value = '正文有新的编辑，可在历史中查看已有内容。'
      return
    }
    host.apply(lastApply.value.before)
    lastApply.value = null
    requestClose()
  }

  async function regenerateWithAdvice(usesAllAdvice = false) {
    if (busy.value || hasRequestedRegeneration || !result.offersRegeneration.value) return
    if (usesAllAdvice && !readsChapters(result.tool.value)) return
    const advice = result.adviceText(usesAllAdvice)
    if (!advice) return
    if (lengthOf(advice) > maxAdviceLength) {
      message.value = '建议超过 12,000 字。可以选择一条，或复制后整理再使用。'
      return
    }
    hasRequestedRegeneration = true
    requestClose()
    await nextTick()
    host.regenerate(advice)
  }

  return {
    subject,
    isShortStory,
    view,
    requestRunner,
    taskForm,
    job,
    result,
    loadedHistory,
    lastApply,
    open,
    openTask,
    requestClose,
    goBack,
    requestQuote,
    openHistory,
    openHistoryResult,
    openEarlierVersion,
    apply,
    undoLastApply,
    regenerateWithAdvice,
  }
}

export type Assistant = ReturnType<typeof useAssistant>
