import type { SuggestedTitles } from '@/api/records/world-story'
import { listOrEmpty } from '@/api/replies'
import type { TitleRequest } from '@/components/world/creation/titles'
import { idOf, idsAsJson, isMain } from '../cast/members'
import type { ChapterDrawer } from '../drawer'
import { buildFallbackTitles } from './fallback-titles'

const maxTitles = 5

/** Returns the suggested titles without duplicates, and without those that were offered before. */
function findNewTitles(names: SuggestedTitles['names'], offeredTitles: readonly string[]) {
  const seen = new Set(offeredTitles)
  return listOrEmpty(names)
    .map((name) =>
      typeof name === 'object' ? { ...name, title: name.title || name.name || '' } : { title: name },
    )
    .filter(({ title }) => {
      const plain = title.trim()
      return plain && !seen.has(plain) && seen.add(plain)
    })
    .slice(0, maxTitles)
}

/**
 * Describes the request for new chapter titles, and what happens with the reply. If AI suggests nothing new, the old
 * suggestions stay. Without old suggestions, the app makes titles from the quest (what the new chapter is about).
 */
export function titleRequest({ plan, story, appearingMembers }: ChapterDrawer): TitleRequest {
  const { titles } = plan
  const { story_quest } = plan.quest
  const mains = appearingMembers.filter(isMain)
  const hasTitles = titles.suggestions.length > 0
  const makeTitles = () => buildFallbackTitles(story_quest, titles.offered)

  return {
    kind: 'chapter_titles',
    titleWord: '章节名',
    requestBody: () => ({
      worldview_id: story.worldview_id ?? 0,
      gender: 1,
      title_type: 'chapter',
      character_ids: idsAsJson(appearingMembers),
      main_character_ids: idsAsJson(mains),
      main_character_id: mains[0] ? idOf(mains[0]) : '',
      story_quest: JSON.stringify(story_quest),
      ...(titles.offered.length && { previous_titles: JSON.stringify(titles.offered) }),
    }),
    applyResult({ names, fallbackTitles }) {
      if (fallbackTitles) return void (titles.suggestions = fallbackTitles)
      const fresh = findNewTitles(names, titles.offered)
      if (!fresh.length && hasTitles) return false
      titles.suggestions = fresh.length ? fresh : findNewTitles(makeTitles(), titles.offered)
      titles.offered.push(...titles.suggestions.map(({ title }) => title.trim()))
    },
    ...(!hasTitles && { fallbackResult: () => ({ fallbackTitles: makeTitles() }) }),
  }
}

/**
 * The characters shown while the user waits for AI: those who have discussed the new chapter, or all characters of
 * the chapter if there was no discussion.
 */
export const speakersOf = ({ attendingMembers, appearingMembers }: ChapterDrawer) =>
  attendingMembers.length ? attendingMembers : appearingMembers
