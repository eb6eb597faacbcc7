import { computed, ref, shallowRef } from 'vue'
import { isExplicitlyFalse, listOrEmpty, recordOrEmpty } from '@/api/replies'
import { withLineFeeds } from '@/components/prose-field/line-feeds'
import { isForShortStory, type Subject } from '../task/useTaskForm'
import { givesAdvice, givesAdviceList, revises, readsChapters, type TaskKey } from '../tools'
import type { AssistantBilling, AssistantResult } from '../workbench-client'
import { cardsAsText, readReview } from './advice'
import {
  insertWithSpacing,
  normalised,
  replaceSelection,
  selectedText,
  type EditorSelection,
} from './edit-text'
import { parseResultCards } from './read-cards'

/** The value of `tool` when the result view shows an earlier draft of the text instead of a result of AI. */
export const earlierVersionTool = 'snapshot'

/** What the result view shows: a result of AI, or an earlier draft of the text. */
export interface ShownResult extends AssistantResult {
  text: string
  tool: string
  /**
   * The task for which AI has written the text. Missing if the text is an earlier draft by the user, or if the app no
   * longer offers the task. `markApplied` removes it.
   */
  taskKey?: TaskKey
  anchor: EditorSelection | null
  fromHistory: boolean
}

/**
 * Reads how many credits were reserved and charged for a result. Fields that the service has left empty are removed.
 * Returns undefined if the charge is unknown.
 */
function readBilling(billing: unknown): AssistantBilling | undefined {
  const filledFields = Object.entries(recordOrEmpty(billing)).filter(([, words]) => (words ?? '') !== '')
  const { reserved_words, charged_words, actual_words } = Object.fromEntries(filledFields)
  const isKnown = reserved_words !== undefined && charged_words !== undefined
  return isKnown ? { reserved_words, charged_words, actual_words } : undefined
}

/** The result of an AI task that is on the screen, and what the user can do with this result. */
export function useResult(subject: Subject) {
  const shownResult = shallowRef<ShownResult>({ text: '', tool: '', anchor: null, fromHistory: false })
  /** The index of the card that the user has opened from the list, or null. */
  const openCardIndex = ref<number | null>(null)

  const tool = computed(() => shownResult.value.tool)
  const notice = computed(() =>
    typeof shownResult.value.notice === 'string' ? shownResult.value.notice : '',
  )
  const cards = computed(() =>
    givesAdvice(tool.value) ? parseResultCards(shownResult.value.text, shownResult.value.cards) : [],
  )
  const sources = computed(() => (tool.value === 'research' ? listOrEmpty(shownResult.value.sources) : []))
  const isCardList = computed(
    () => givesAdviceList(tool.value) && cards.value.length > 0 && openCardIndex.value === null,
  )
  const shownCards = computed(() =>
    openCardIndex.value === null
      ? cards.value
      : cards.value.slice(openCardIndex.value, openCardIndex.value + 1),
  )
  const review = computed(() =>
    tool.value === 'selection_review'
      ? readReview(cards.value, shownResult.value.text, Array.isArray(shownResult.value.cards))
      : null,
  )

  const originalText = computed(() => {
    const { anchor } = shownResult.value
    return revises(tool.value) && anchor ? normalised(selectedText(anchor)) : ''
  })
  const isUnchanged = computed(
    () =>
      revises(tool.value) &&
      (isExplicitlyFalse(shownResult.value.selection?.changed) ||
        (originalText.value !== '' && normalised(shownResult.value.text) === originalText.value)),
  )

  /** How the result can be put into the text. Undefined if that is not possible. */
  const applyMode = computed(() => {
    const { anchor, taskKey, fromHistory } = shownResult.value
    if (revises(tool.value)) return anchor && !isUnchanged.value ? 'replace' : undefined
    if (tool.value !== 'continue') return undefined
    if (anchor) return 'insert'
    return taskKey === 'opening' && !fromHistory ? 'append' : undefined
  })

  const offersRegeneration = computed(() => {
    if (isForShortStory(subject) || notice.value) return false
    if (review.value) return !review.value.hasNoProblems && review.value.advice.length > 0
    return isCardList.value ? readsChapters(tool.value) : shownCards.value.length > 0
  })

  function show(result: ShownResult) {
    shownResult.value = { ...result, text: String(result.text ?? ''), billing: readBilling(result.billing) }
    openCardIndex.value = null
  }

  const adviceText = (usesAllAdvice: boolean) =>
    givesAdvice(tool.value)
      ? cardsAsText(usesAllAdvice ? cards.value : shownCards.value)
      : shownResult.value.text.trim()

  /**
   * Returns the whole text of the editor with the result in it. Throws if the user has changed the text since the
   * task was sent.
   */
  function textWithResult(): string {
    const { anchor, text } = shownResult.value
    if (!anchor) {
      if (subject.draft.trim()) throw new Error('正文已开始写作，请返回正文选择续写位置。')
      return subject.draft + withLineFeeds(text)
    }
    if (anchor.snapshot !== subject.draft) throw new Error('正文已变动，请重新选择或复制结果。')
    return applyMode.value === 'replace' ? replaceSelection(anchor, text) : insertWithSpacing(anchor, text)
  }

  /**
   * Called when the result was put into the text. Without `anchor` and `taskKey`, `applyMode` is undefined, and the
   * button that puts the result into the text disappears. So the user cannot insert the result twice.
   */
  const markApplied = () => (shownResult.value = { ...shownResult.value, anchor: null, taskKey: undefined })

  return {
    shownResult,
    openCardIndex,
    tool,
    notice,
    cards,
    sources,
    isCardList,
    shownCards,
    review,
    originalText,
    isUnchanged,
    applyMode,
    offersRegeneration,
    show,
    adviceText,
    textWithResult,
    markApplied,
  }
}

export type AssistantResultView = ReturnType<typeof useResult>
