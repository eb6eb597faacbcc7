import { computed, ref, shallowRef } from 'vue'
import type { Id } from '@/api/records/reply'
import { selectedText, countNonBlank, type EditorPosition } from '../results/edit-text'
import {
  isEdit,
  needsSelection,
  readsChapters,
  readsStory,
  tasksFor,
  type Task,
  type TaskKey,
} from '../tools'
import type { AssistantQuote, AssistantScope } from '../workbench-client'
import { maxEarlierChapters, useChapterChoice } from './useChapterChoice'

/** The text for which the assistant was opened: a chapter or a short story. */
export interface Subject {
  chapterId?: Id
  shortNovelId?: Id
  /** The whole text in the editor, which may change at any time. */
  draft: string
  position: EditorPosition | null
}

const maxSelectionLength = 12_000
const maxStoryLength = 120_000
export const maxGuidanceLength = 300
export const maxQuestionLength = 160
const contextLength = 4000

export const lengthOf = (text: string) => [...text].length
export const isValidMaxWords = (text: string) =>
  /^\d{1,4}$/.test(text) && Number(text) >= 1 && Number(text) <= 4000

export const isShortStory = ({ shortNovelId }: Subject) => Boolean(shortNovelId)
export const scopeOf = ({ chapterId, shortNovelId }: Subject): AssistantScope =>
  shortNovelId ? { short_novel_id: shortNovelId } : { chapter_id: chapterId! }

/** Returns the selection or caret in the editor, or null if the text has changed after the position was read. */
function positionIn({ draft, position }: Subject): EditorPosition | null {
  if (position?.snapshot !== draft) return null
  const { start, end, snapshot } = position
  return { start, end, snapshot }
}

/**
 * Returns the part of the text that is sent with a task. If it begins or ends in the middle of an emoji, the
 * remaining half of that emoji is removed.
 */
function contextFor(key: TaskKey, subject: Subject) {
  const position = positionIn(subject)
  const context = () => {
    if (needsSelection(key)) return position ? selectedText(position) : ''
    if (key === 'continue')
      return position ? subject.draft.slice(Math.max(0, position.end - contextLength), position.end) : ''
    return key === 'options' ? subject.draft.slice(-contextLength) : ''
  }
  return context().replace(/^[\uDC00-\uDFFF]|[\uD800-\uDBFF]$/g, '')
}

/** The form for a task: what the user has entered, and the data with which the service calculates the price. */
export function useTask(subject: Subject) {
  const key = ref<TaskKey>('options')
  const context = ref('')
  /** The selection or caret for which the task was opened. */
  const chosenPosition = shallowRef<EditorPosition | null>(null)
  const guidance = ref('')
  const question = ref('')
  const maxWords = ref('')
  const chapters = useChapterChoice(() => subject.chapterId)

  const tasks = computed(() => tasksFor(isShortStory(subject)))
  const task = computed<Task>(() => tasks.value[key.value]!)
  const tool = computed(() => task.value.tool ?? key.value)
  /**
   * The length of the selected text. For corrections and rewrites, this is the price in credits, so spaces do not
   * count.
   */
  const selectedLength = computed(() =>
    isEdit(tool.value) ? countNonBlank(context.value) : lengthOf(context.value),
  )
  const hasText = computed(() => countNonBlank(subject.draft) > 0)

  const isReady = computed(() => {
    if (lengthOf(guidance.value) > maxGuidanceLength) return false
    if (tool.value === 'research')
      return lengthOf(question.value.trim()) >= 2 && lengthOf(question.value) <= maxQuestionLength
    if (tool.value === 'continue') return isValidMaxWords(maxWords.value)
    if (needsSelection(tool.value))
      return context.value.trim() !== '' && lengthOf(context.value) <= maxSelectionLength
    if (readsChapters(tool.value))
      return (
        Boolean(chapters.loadedChapters.value) &&
        hasText.value &&
        chapters.chosenIds.value.length <= maxEarlierChapters
      )
    if (readsStory(tool.value)) return hasText.value && lengthOf(subject.draft) <= maxStoryLength
    return true
  })

  /** Opens the form of a task. Returns an error text if the text is too long for it, otherwise an empty text. */
  function open(opened: TaskKey): string {
    key.value = opened
    guidance.value = question.value = maxWords.value = ''
    context.value = contextFor(opened, subject)
    chosenPosition.value = positionIn(subject)
    if (readsChapters(opened)) chapters.resetAndLoad()
    if (lengthOf(context.value) > maxSelectionLength) return '这段选区太长，请缩短到 12,000 字以内再试。'
    if (readsStory(opened) && lengthOf(subject.draft) > maxStoryLength)
      return '短篇正文超过 12 万字，建议选取片段使用 AI 审查。'
    return ''
  }

  /**
   * Returns the position where the result belongs, or null if the task needs none. Throws if the text has changed
   * since the task was opened.
   */
  function requireAnchor(): EditorPosition | null {
    if (!needsSelection(tool.value) && key.value !== 'continue') return null
    const position = chosenPosition.value
    if (position?.snapshot !== subject.draft) throw new Error('正文位置已变动，请返回编辑器重新选择。')
    return position
  }

  const quoteBody = () => ({
    ...scopeOf(subject),
    tool: tool.value,
    context: context.value,
    guidance: (tool.value === 'research' ? question : guidance).value.trim(),
    project_context: ['continue', 'options'].includes(tool.value),
    ...(tool.value === 'continue' && { max_words: Number(maxWords.value) }),
    ...(readsChapters(tool.value) && { chapter_ids: chapters.idsToRead(), chapter_text: subject.draft }),
    ...(readsStory(tool.value) && { story_text: subject.draft }),
  })

  /**
   * Corrections and rewrites cost one credit for each selected character. Throws if the service names another price,
   * before the user can agree to it.
   */
  function checkQuote({ billing, price_words }: AssistantQuote) {
    if (!isEdit(tool.value) || (billing === 'actual' && Number(price_words) === selectedLength.value)) return
    throw new Error('当前服务未返回按选中字数计费的报价，本次未扣字包。请稍后重试。')
  }

  return {
    key,
    task,
    tasks,
    tool,
    context,
    guidance,
    question,
    maxWords,
    chapters,
    selectedLength,
    hasText,
    isReady,
    open,
    requireAnchor,
    quoteBody,
    checkQuote,
  }
}

export type AssistantTask = ReturnType<typeof useTask>
