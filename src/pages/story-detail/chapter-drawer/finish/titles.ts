import { api } from '@/api'
import type { TitleSuggestion } from '@/api/records/world-story'
import { listIn } from '@/api/replies'
import { request, topUpText } from '@/components/world/creation/request'
import { idOf, idsIn, isMain } from '../cast/members'
import type { ChapterDrawer } from '../drawer'
import { stepOf } from '../plan'
import { buildFallbackTitles } from './fallback-titles'

const most = 5

/** Those that were never offered before, each once. */
function newAmong(names: unknown, known: readonly string[]) {
  const seen = new Set(known)
  return listIn<string | (Partial<TitleSuggestion> & { name?: string })>(names)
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
function generateTitles(drawer: ChapterDrawer, question: string) {
  const { plan, story, appearing } = drawer
  const { titles } = plan
  const { story_quest } = plan.quest
  const mains = appearing.filter(isMain)
  const hasTitles = titles.suggestions.length > 0
  const makeTitles = () => buildFallbackTitles(story_quest, titles.offered)

  return request(drawer, {
    run: 'titles',
    order: { kind: 'chapter_titles', subject: plan.quest.task_id },
    question,
    send: (order) =>
      api.generateStoryName(
        {
          worldview_id: story.worldview_id ?? 0,
          gender: 1,
          title_type: 'chapter',
          character_ids: idsIn(appearing),
          main_character_ids: idsIn(mains),
          main_character_id: mains[0] ? idOf(mains[0]) : '',
          story_quest: JSON.stringify(story_quest),
          ...(titles.offered.length && { previous_titles: JSON.stringify(titles.offered) }),
        },
        order,
      ),
    take({ names, made }) {
      if (made) return void (titles.suggestions = made)
      const fresh = newAmong(names, titles.offered)
      if (!fresh.length && hasTitles) return false
      titles.suggestions = fresh.length ? fresh : newAmong(makeTitles(), titles.offered)
      titles.offered.push(...titles.suggestions.map(({ title }) => title.trim()))
    },
    ...(!hasTitles && { instead: () => ({ made: makeTitles() }) }),
    refusedText: '起名失败',
    shortText: topUpText,
  })
}

export const renewTitles = (drawer: ChapterDrawer) =>
  generateTitles(drawer, '重新生成推荐章节名将再次消耗 1000 字包，是否继续？')

/** Titles that are there already are not paid for again. */
export async function goToTitles(drawer: ChapterDrawer) {
  const { plan } = drawer
  const question = '进入起名环节将消耗 1000 字包来生成 5 个推荐章节名，是否继续？'
  const isReady = plan.titles.suggestions.length > 0 || (await generateTitles(drawer, question))
  if (isReady && drawer.isOpen() && drawer.step === stepOf.quest) drawer.step = stepOf.title
}

/** Who keeps the author company while the AI works. */
export const speakersOf = ({ attending, appearing }: ChapterDrawer) =>
  attending.length ? attending : appearing

/** The large picture of somebody in the story. */
export function portraitFor({ appearing, members }: ChapterDrawer, name: string) {
  const member = [...appearing, ...members].find((other) => other.name === name)
  return member?.portrait_url || member?.portrait_thumb_url || ''
}
