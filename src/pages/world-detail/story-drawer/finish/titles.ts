import { api } from '@/api'
import type { TitleSuggestion } from '@/api/records/world-story'
import { listIn } from '@/api/replies'
import { readSuggestion } from '@/components/meeting/title-recommendation'
import { request, topUpText } from '@/components/world/creation/request'
import { isOrdered } from '@/composables/paid-order'
import { idsOf, mainFields } from '../cast/members'
import type { StoryDrawer } from '../drawer'
import { stepOf } from '../plan'

const orderOf = ({ plan }: StoryDrawer) => ({ kind: 'story_titles', subject: plan.quest.task_id })

/** Suggestions replace the former ones when they have come. */
const generateTitles = (drawer: StoryDrawer, question: string) => {
  const { worldId, plan } = drawer
  const { previous } = plan.titles
  return request(drawer, {
    run: 'titles',
    order: orderOf(drawer),
    question,
    send: (order) =>
      api.generateStoryName(
        {
          worldview_id: worldId,
          gender: plan.form.gender,
          character_ids: idsOf(plan.cast),
          ...mainFields(plan.cast),
          story_quest: JSON.stringify(plan.quest.story_quest),
          previous_titles: previous.length ? JSON.stringify(previous) : '',
        },
        order,
      ),
    take({ names, remaining }) {
      const suggestions = listIn<TitleSuggestion>(names).filter(({ title }) => title?.trim())
      const titles = suggestions.map(({ title }) => title.trim())
      if (suggestions.length) plan.titles.suggestions = suggestions
      plan.titles.previous = [...new Set([...previous, ...titles])]
      if (typeof remaining === 'number') drawer.context.noteWords(remaining)
    },
    refusedText: '起名失败',
    shortText: topUpText,
  })
}

export const renewTitles = (drawer: StoryDrawer) =>
  generateTitles(drawer, '重新生成推荐书名将再次消耗 1000 字包，是否继续？')

/**
 * Titles that are there already, also from an earlier quest, are not paid for again. Where those that were ordered have
 * no answer, the author can think of one.
 */
export async function goToTitles(drawer: StoryDrawer) {
  const question = '进入起名环节将消耗 1000 字包来生成 5 个推荐书名，是否继续？'
  const hasTitles = drawer.plan.titles.suggestions.length > 0 || (await generateTitles(drawer, question))
  const isReady = hasTitles || isOrdered(orderOf(drawer))
  if (isReady && drawer.isOpen() && drawer.step === stepOf.quest) drawer.step = stepOf.title
}

/** The large picture of somebody in the story. */
export function portraitFor({ plan }: StoryDrawer, name: string) {
  const member = [...plan.cast, ...plan.attendants].find((other) => other.name === name)
  return member?.portrait_url || member?.portrait_thumb_url || ''
}

/** Who has recommended the title that was taken; empty when its author has found it alone. */
export function recommenderOf({ plan: { titles } }: StoryDrawer) {
  const suggestion = titles.suggestions[titles.chosen]
  return suggestion ? readSuggestion(suggestion).speaker : ''
}
