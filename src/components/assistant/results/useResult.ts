import { computed, ref, shallowRef } from 'vue'
import { isExplicitlyFalse, listOrEmpty, recordOrEmpty } from '@/api/replies'
import { withLineFeeds } from '@/components/prose-field/line-feeds'
import { isShortStory, type Subject } from '../task/useTask'
import { givesCards, givesList, isEdit, readsChapters, type TaskKey } from '../tools'
import type { AssistantBilling, AssistantResult } from '../workbench-client'
import { cardsAsText, readReview } from './advice'
import {
  insertWithSpacing,
  normalised,
  replaceSelection,
  selectedText,
  type EditorPosition,
} from './edit-text'
import { parseResultCards } from './read-cards'

/** A saved draft is shown like a result. */
export const draftTool = 'snapshot'

export interface ShownResult extends AssistantResult {
  text: string
  tool: string
  /** Unknown for some results of long ago. */
  task?: TaskKey
  anchor: EditorPosition | null
  fromHistory: boolean
}

/** Without the numbers that the service leaves empty; undefined where it does not say what was paid. */
function billingIn(billing: unknown): AssistantBilling | undefined {
  const told = Object.entries(recordOrEmpty(billing)).filter(([, words]) => (words ?? '') !== '')
  const { reserved_words, charged_words, actual_words } = Object.fromEntries(told)
  const isTold = reserved_words !== undefined && charged_words !== undefined
  return isTold ? { reserved_words, charged_words, actual_words } : undefined
}

/** What is on the screen of a result, and what it may be used for. */
export function useResult(subject: Subject) {
  const shown = shallowRef<ShownResult>({ text: '', tool: '', anchor: null, fromHistory: false })
  /** The card that is shown alone. */
  const focused = ref<number | null>(null)

  const tool = computed(() => shown.value.tool)
  const notice = computed(() => (typeof shown.value.notice === 'string' ? shown.value.notice : ''))
  const cards = computed(() =>
    givesCards(tool.value) ? parseResultCards(shown.value.text, shown.value.cards) : [],
  )
  const sources = computed(() => (tool.value === 'research' ? listOrEmpty(shown.value.sources) : []))
  const isIndex = computed(() => givesList(tool.value) && cards.value.length > 0 && focused.value === null)
  const shownCards = computed(() =>
    focused.value === null ? cards.value : cards.value.slice(focused.value, focused.value + 1),
  )
  const review = computed(() =>
    tool.value === 'selection_review'
      ? readReview(cards.value, shown.value.text, Array.isArray(shown.value.cards))
      : null,
  )

  const selected = computed(() => {
    const { anchor } = shown.value
    return isEdit(tool.value) && anchor ? normalised(selectedText(anchor)) : ''
  })
  const isUnchanged = computed(
    () =>
      isEdit(tool.value) &&
      (isExplicitlyFalse(shown.value.selection?.changed) ||
        (selected.value !== '' && normalised(shown.value.text) === selected.value)),
  )

  /** How the result gets into the text, if it can. */
  const applyMode = computed(() => {
    const { anchor, task, fromHistory } = shown.value
    if (isEdit(tool.value)) return anchor && !isUnchanged.value ? 'replace' : undefined
    if (tool.value !== 'continue') return undefined
    if (anchor) return 'insert'
    return task === 'opening' && !fromHistory ? 'append' : undefined
  })

  const offersRegeneration = computed(() => {
    if (isShortStory(subject) || notice.value) return false
    if (review.value) return !review.value.isClear && review.value.items.length > 0
    return isIndex.value ? readsChapters(tool.value) : shownCards.value.length > 0
  })

  function show(result: ShownResult) {
    shown.value = { ...result, text: String(result.text ?? ''), billing: billingIn(result.billing) }
    focused.value = null
  }

  const adviceText = (all: boolean) =>
    givesCards(tool.value) ? cardsAsText(all ? cards.value : shownCards.value) : shown.value.text.trim()

  /** The whole text with the result in it. Throws when the text has moved on since. */
  function applied(): string {
    const { anchor, text } = shown.value
    if (!anchor) {
      if (subject.draft.trim()) throw new Error('正文已开始写作，请返回正文选择续写位置。')
      return subject.draft + withLineFeeds(text)
    }
    if (anchor.snapshot !== subject.draft) throw new Error('正文已变动，请重新选择或复制结果。')
    return applyMode.value === 'replace' ? replaceSelection(anchor, text) : insertWithSpacing(anchor, text)
  }

  /** The same result does not go in twice. */
  const dropAnchor = () => (shown.value = { ...shown.value, anchor: null, task: undefined })

  return {
    shown,
    focused,
    tool,
    notice,
    cards,
    sources,
    isIndex,
    shownCards,
    review,
    selected,
    isUnchanged,
    applyMode,
    offersRegeneration,
    show,
    adviceText,
    applied,
    dropAnchor,
  }
}

export type AssistantResultView = ReturnType<typeof useResult>
