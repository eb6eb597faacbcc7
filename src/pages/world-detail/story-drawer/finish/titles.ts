import type { TitleSuggestion } from '@/api/records/world-story'
import { listOrEmpty } from '@/api/replies'
import { readRecommendation } from '@/components/meeting/title-recommendation'
import type { TitleRequest } from '@/components/world/creation/titles'
import { idsAsJson, mainCharacterFields } from '../cast/members'
import type { StoryDrawer } from '../drawer'
import type { StoryPlan } from '../plan'

/** The request for title suggestions. The previous suggestions stay until the new ones have arrived. */
export function titleRequest({ worldId, plan, context }: StoryDrawer): TitleRequest {
  const { previous } = plan.titles
  return {
    kind: 'story_titles',
    titleWord: '书名',
    requestBody: () => ({
      worldview_id: worldId,
      gender: plan.form.gender,
      character_ids: idsAsJson(plan.cast),
      ...mainCharacterFields(plan.cast),
      story_quest: JSON.stringify(plan.quest.story_quest),
      previous_titles: previous.length ? JSON.stringify(previous) : '',
    }),
    applyResult({ names, remaining }) {
      const suggestions = listOrEmpty<TitleSuggestion>(names).filter(({ title }) => title?.trim())
      const titles = suggestions.map(({ title }) => title.trim())
      if (suggestions.length) plan.titles.suggestions = suggestions
      plan.titles.previous = [...new Set([...previous, ...titles])]
      if (typeof remaining === 'number') context.updateCredits(remaining)
    },
  }
}

/** The character who recommended the chosen title. Empty if the user has not chosen a suggestion. */
export function recommenderOf({ titles }: StoryPlan) {
  const suggestion = titles.suggestions[titles.chosen]
  return suggestion ? readRecommendation(suggestion).speaker : ''
}
