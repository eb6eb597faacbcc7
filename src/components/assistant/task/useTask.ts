import { computed, ref, shallowRef } from 'vue'
import type { Id } from '@/api/records/reply'
import { selectedText, countFilled, type EditorPosition } from '../results/edit-text'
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
import { mostChapters, useChapterChoice } from './useChapterChoice'

/** The text that the assistant is asked about. */
export interface Subject {
  chapterId?: Id
  shortNovelId?: Id
  /** All that stands in the editor now. */
  draft: string
  position: EditorPosition | null
}

const longestSelection = 12_000
const longestStory = 120_000
export const longestGuidance = 300
export const longestQuestion = 160
const before = 4000

export const lengthOf = (text: string) => [...text].length
export const isWordLimit = (text: string) =>
  /^\d{1,4}$/.test(text) && Number(text) >= 1 && Number(text) <= 4000

export const isShortStory = ({ shortNovelId }: Subject) => Boolean(shortNovelId)
export const scopeOf = ({ chapterId, shortNovelId }: Subject): AssistantScope =>
  shortNovelId ? { short_novel_id: shortNovelId } : { chapter_id: chapterId! }

/** Any edit since makes a position mean nothing. */
function positionIn({ draft, position }: Subject): EditorPosition | null {
  if (position?.snapshot !== draft) return null
  const { start, end, snapshot } = position
  return { start, end, snapshot }
}

/** The part of the text that goes along; a character cut in two does not. */
function contextFor(key: TaskKey, subject: Subject) {
  const position = positionIn(subject)
  const context = () => {
    if (needsSelection(key)) return position ? selectedText(position) : ''
    if (key === 'continue')
      return position ? subject.draft.slice(Math.max(0, position.end - before), position.end) : ''
    return key === 'options' ? subject.draft.slice(-before) : ''
  }
  return context().replace(/^[\uDC00-\uDFFF]|[\uD800-\uDBFF]$/g, '')
}

/** What the author asks for, from the choice of a task to its price. */
export function useTask(subject: Subject) {
  const key = ref<TaskKey>('options')
  const context = ref('')
  /** The place in the text that the task was opened for. */
  const place = shallowRef<EditorPosition | null>(null)
  const guidance = ref('')
  const question = ref('')
  const maxWords = ref('')
  const chapters = useChapterChoice(() => subject.chapterId)

  const tasks = computed(() => tasksFor(isShortStory(subject)))
  const task = computed<Task>(() => tasks.value[key.value]!)
  const tool = computed(() => task.value.tool ?? key.value)
  /** Characters that are charged: blanks are not. */
  const selectedWords = computed(() =>
    isEdit(tool.value) ? countFilled(context.value) : lengthOf(context.value),
  )
  const hasWords = computed(() => countFilled(subject.draft) > 0)

  const isReady = computed(() => {
    if (lengthOf(guidance.value) > longestGuidance) return false
    if (tool.value === 'research')
      return lengthOf(question.value.trim()) >= 2 && lengthOf(question.value) <= longestQuestion
    if (tool.value === 'continue') return isWordLimit(maxWords.value)
    if (needsSelection(tool.value))
      return context.value.trim() !== '' && lengthOf(context.value) <= longestSelection
    if (readsChapters(tool.value))
      return Boolean(chapters.scope.value) && hasWords.value && chapters.chosen.value.length <= mostChapters
    if (readsStory(tool.value)) return hasWords.value && lengthOf(subject.draft) <= longestStory
    return true
  })

  /** Returns what already stands in the way, if anything. */
  function open(opened: TaskKey): string {
    key.value = opened
    guidance.value = question.value = maxWords.value = ''
    context.value = contextFor(opened, subject)
    place.value = positionIn(subject)
    if (readsChapters(opened)) chapters.open()
    if (lengthOf(context.value) > longestSelection) return '这段选区太长，请缩短到 12,000 字以内再试。'
    if (readsStory(opened) && lengthOf(subject.draft) > longestStory)
      return '短篇正文超过 12 万字，建议选取片段使用 AI 审查。'
    return ''
  }

  /** Where the result will belong. Throws when the text has moved on since the author chose the place. */
  function takeAnchor(): EditorPosition | null {
    if (!needsSelection(tool.value) && key.value !== 'continue') return null
    const position = place.value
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
    ...(readsChapters(tool.value) && { chapter_ids: chapters.ids(), chapter_text: subject.draft }),
    ...(readsStory(tool.value) && { story_text: subject.draft }),
  })

  /** The selected words are what such a run costs; any other price is a mistake. */
  function checkQuote({ billing, price_words }: AssistantQuote) {
    if (!isEdit(tool.value) || (billing === 'actual' && Number(price_words) === selectedWords.value)) return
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
    selectedWords,
    hasWords,
    isReady,
    open,
    takeAnchor,
    quoteBody,
    checkQuote,
  }
}

export type AssistantTask = ReturnType<typeof useTask>
