import { computed, ref, shallowRef } from 'vue'
import type { Id } from '@/api/records/reply'
import { draftStore } from '@/composables/draft-store'
import { selectedText, countNonBlank, type EditorSelection } from '../results/edit-text'
import {
  revises,
  needsSelection,
  readsChapters,
  readsShortStory,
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
  position: EditorSelection | null
}

/** What the user types in the form of a task. */
interface Instructions {
  guidance: string
  question: string
  maxWords: string
  /** `quoted` if they belong to the last task that was quoted, and `used` once AI has finished that task. */
  state: 'typed' | 'quoted' | 'used'
}
const noInstructions: Instructions = { guidance: '', question: '', maxWords: '', state: 'typed' }

const maxSelectionLength = 12_000
const maxStoryLength = 120_000
export const maxGuidanceLength = 300
export const maxQuestionLength = 160
const maxSentLength = 4000

export const lengthOf = (text: string) => [...text].length
export const isValidMaxWords = (text: string) =>
  /^\d{1,4}$/.test(text) && Number(text) >= 1 && Number(text) <= 4000

export const isForShortStory = ({ shortNovelId }: Subject) => Boolean(shortNovelId)
export const scopeOf = ({ chapterId, shortNovelId }: Subject): AssistantScope =>
  shortNovelId ? { short_novel_id: shortNovelId } : { chapter_id: chapterId! }

/**
 * Returns the user's selection or caret in the editor. If the text has changed since the user selected it, the
 * positions may be wrong, so null is returned.
 */
function currentSelection({ draft, position: selection }: Subject): EditorSelection | null {
  if (selection?.snapshot !== draft) return null
  const { start, end, snapshot } = selection
  return { start, end, snapshot }
}

/**
 * Returns the part of the text that AI gets for a task. If it begins or ends in the middle of an emoji, the remaining
 * half of that emoji is removed.
 */
function textToSendFor(key: TaskKey, subject: Subject) {
  const selection = currentSelection(subject)
  const context = () => {
    if (needsSelection(key)) return selection ? selectedText(selection) : ''
    if (key === 'continue')
      return selection ? subject.draft.slice(Math.max(0, selection.end - maxSentLength), selection.end) : ''
    return key === 'options' ? subject.draft.slice(-maxSentLength) : ''
  }
  return context().replace(/^[\uDC00-\uDFFF]|[\uD800-\uDBFF]$/g, '')
}

/**
 * The form in which the user describes a task for the AI writing assistant, such as a rewrite. `quoteBody` returns
 * the data with which the service calculates the price.
 */
export function useTaskForm(subject: Subject) {
  const taskKey = ref<TaskKey>('options')
  const textToSend = ref('')
  /** The selection or caret for which the task was opened. */
  const chosenSelection = shallowRef<EditorSelection | null>(null)
  const drafts = draftStore<Partial<Record<TaskKey, Instructions>>>('assistant')
  const draftSubject = Object.entries(scopeOf(subject)).join()
  /** Each task keeps its own instructions, so that the user can look at another task meanwhile. */
  const instructions = computed({
    get: () => drafts.get(draftSubject) ?? {},
    set: (typed) =>
      Object.keys(typed).length ? drafts.set(draftSubject, typed) : drafts.delete(draftSubject),
  })
  const instructionField = (name: 'guidance' | 'question' | 'maxWords') =>
    computed({
      get: () => instructions.value[taskKey.value]?.[name] ?? '',
      set(text) {
        const previous = instructions.value[taskKey.value] ?? noInstructions
        const typed = { ...previous, [name]: text, state: 'typed' as const }
        instructions.value = { ...instructions.value, [taskKey.value]: typed }
      },
    })
  const guidance = instructionField('guidance')
  const question = instructionField('question')
  const maxWords = instructionField('maxWords')
  const chapters = useChapterChoice(() => subject.chapterId)

  const tasks = computed(() => tasksFor(isForShortStory(subject)))
  const task = computed<Task>(() => tasks.value[taskKey.value]!)
  const serviceTool = computed(() => task.value.tool ?? taskKey.value)
  /**
   * The length of the selected text. Corrections and rewrites cost one credit for each letter. Spaces are free, so
   * they are not counted for these tasks.
   */
  const selectedLength = computed(() =>
    revises(serviceTool.value) ? countNonBlank(textToSend.value) : lengthOf(textToSend.value),
  )
  const hasEditorText = computed(() => countNonBlank(subject.draft) > 0)

  const isReady = computed(() => {
    if (lengthOf(guidance.value) > maxGuidanceLength) return false
    if (serviceTool.value === 'research')
      return lengthOf(question.value.trim()) >= 2 && lengthOf(question.value) <= maxQuestionLength
    if (serviceTool.value === 'continue') return isValidMaxWords(maxWords.value)
    if (needsSelection(serviceTool.value))
      return textToSend.value.trim() !== '' && lengthOf(textToSend.value) <= maxSelectionLength
    if (readsChapters(serviceTool.value))
      return (
        Boolean(chapters.chapterChoices.value) &&
        hasEditorText.value &&
        chapters.chosenIds.value.length <= maxEarlierChapters
      )
    if (readsShortStory(serviceTool.value))
      return hasEditorText.value && lengthOf(subject.draft) <= maxStoryLength
    return true
  })

  /**
   * Opens the form of a task. If the selection or the short story is too long for this task, returns a message that
   * tells the user so. Otherwise returns an empty text.
   */
  function open(opened: TaskKey): string {
    taskKey.value = opened
    textToSend.value = textToSendFor(opened, subject)
    chosenSelection.value = currentSelection(subject)
    if (readsChapters(opened)) chapters.resetAndLoad()
    if (lengthOf(textToSend.value) > maxSelectionLength) return '这段选区太长，请缩短到 12,000 字以内再试。'
    if (readsShortStory(opened) && lengthOf(subject.draft) > maxStoryLength)
      return '短篇正文超过 12 万字，建议选取片段使用 AI 审查。'
    return ''
  }

  function setInstructionsState(key: TaskKey, state: Instructions['state']) {
    const current = instructions.value[key]
    if (current) instructions.value = { ...instructions.value, [key]: { ...current, state } }
  }

  /** Call this when AI has finished a task. If the user has changed the instructions since, the new ones are kept. */
  function markInstructionsUsed(key: TaskKey) {
    if (instructions.value[key]?.state === 'quoted') setInstructionsState(key, 'used')
  }

  /** Empties the forms of finished tasks, unless the user has changed their instructions since. */
  function discardUsedInstructions() {
    const unused = Object.entries(instructions.value).filter(([, { state }]) => state !== 'used')
    instructions.value = Object.fromEntries(unused)
  }

  /**
   * Returns the selection or caret where the result belongs, or null if the task needs none. Throws if the text has
   * changed since the task was opened.
   */
  function requireSelection(): EditorSelection | null {
    if (!needsSelection(serviceTool.value) && taskKey.value !== 'continue') return null
    const selection = chosenSelection.value
    if (selection?.snapshot !== subject.draft) throw new Error('正文位置已变动，请返回编辑器重新选择。')
    return selection
  }

  /** Call this when the task is sent for a quote: the instructions then count as those of the quoted task. */
  function quoteBody() {
    setInstructionsState(taskKey.value, 'quoted')
    return {
      ...scopeOf(subject),
      tool: serviceTool.value,
      context: textToSend.value,
      guidance: (serviceTool.value === 'research' ? question : guidance).value.trim(),
      project_context: ['continue', 'options'].includes(serviceTool.value),
      ...(serviceTool.value === 'continue' && { max_words: Number(maxWords.value) }),
      ...(readsChapters(serviceTool.value) && {
        chapter_ids: chapters.idsToRead(),
        chapter_text: subject.draft,
      }),
      ...(readsShortStory(serviceTool.value) && { story_text: subject.draft }),
    }
  }

  /**
   * Corrections and rewrites cost one credit for each selected letter. If the service quotes another price, this
   * throws an error, so that the user is not asked to pay that price.
   */
  function checkQuote({ billing, price_words }: AssistantQuote) {
    if (!revises(serviceTool.value) || (billing === 'actual' && Number(price_words) === selectedLength.value))
      return
    throw new Error('当前服务未返回按选中字数计费的报价，本次未扣字包。请稍后重试。')
  }

  return {
    taskKey,
    task,
    tasks,
    serviceTool,
    textToSend,
    guidance,
    question,
    maxWords,
    chapters,
    selectedLength,
    hasEditorText,
    isReady,
    open,
    markInstructionsUsed,
    discardUsedInstructions,
    requireSelection,
    quoteBody,
    checkQuote,
  }
}

export type TaskForm = ReturnType<typeof useTaskForm>
