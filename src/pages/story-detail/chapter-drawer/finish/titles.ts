import type { SuggestedTitles } from '@/api/records/world-story'
import { listOrEmpty } from '@/api/replies'
import type { TitleRequest } from '@/components/world/creation/titles'
import { idOf, idsIn, isMain } from '../cast/members'
import type { ChapterDrawer } from '../drawer'
import { buildFallbackTitles } from './fallback-titles'

const most = 5

/** Those that were never offered before, each once. */
function newAmong(names: SuggestedTitles['names'], known: readonly string[]) {
  const seen = new Set(known)
  return listOrEmpty(names)
    .map((name) =>
      typeof name === 'object' ? { ...name, title: name.title || name.name || '' } : { title: name },
    )
    .filter(({ title }) => {
      const plain = title.trim()
      return plain && !seen.has(plain) && seen.add(plain)
    })
    .slice(0, most)
}

/** Suggestions replace the former ones when they have come. Only where there are none the quest has to do. */
export function titlesFor({ plan, story, appearing }: ChapterDrawer): TitleRequest {
  const { titles } = plan
  const { story_quest } = plan.quest
  const mains = appearing.filter(isMain)
  const hasTitles = titles.suggestions.length > 0
  const makeTitles = () => buildFallbackTitles(story_quest, titles.offered)

  return {
    kind: 'chapter_titles',
    name: '章节名',
    requestBody: () => ({
      worldview_id: story.worldview_id ?? 0,
      gender: 1,
      title_type: 'chapter',
      character_ids: idsIn(appearing),
      main_character_ids: idsIn(mains),
      main_character_id: mains[0] ? idOf(mains[0]) : '',
      story_quest: JSON.stringify(story_quest),
      ...(titles.offered.length && { previous_titles: JSON.stringify(titles.offered) }),
    }),
    applyResult({ names, made }) {
      if (made) return void (titles.suggestions = made)
      const fresh = newAmong(names, titles.offered)
      if (!fresh.length && hasTitles) return false
      titles.suggestions = fresh.length ? fresh : newAmong(makeTitles(), titles.offered)
      titles.offered.push(...titles.suggestions.map(({ title }) => title.trim()))
    },
    ...(!hasTitles && { fallbackResult: () => ({ made: makeTitles() }) }),
  }
}

/** Who keeps the author company while the AI works. */
export const speakersOf = ({ attending, appearing }: ChapterDrawer) =>
  attending.length ? attending : appearing
