import type { ChapterQuest, TitleSuggestion } from '@/api/records/world-story'
import { crisesIn, keyEventsIn } from '../quest/quest'

const maxLength = 20
const maxTitles = 5
const genericTitles = [
  '风波再起',
  '暗流涌动',
  '命运转折',
  '生死一线',
  '破局时刻',
  '深夜密谈',
  '意外重逢',
  '新的危机',
]

/**
 * Makes titles from the beginning of a text, or none if the text is empty. `fillTemplates` writes the titles: it
 * calls `start(10)` to get the first ten letters of the text.
 */
const titlesFrom = (text: unknown, fillTemplates: (start: (length: number) => string) => string[]) => {
  const whole = String(text ?? '').trim()
  return whole ? fillTemplates((length) => whole.slice(0, length)) : []
}

/**
 * Makes simple titles from the quest (what the new chapter is about), for when AI could not suggest any. Titles that
 * were offered before are left out.
 */
export function buildFallbackTitles(
  quest: ChapterQuest,
  offeredTitles: readonly string[],
): TitleSuggestion[] {
  const { opening_hook, direction, emotional_arc, background } = quest
  const titles = [
    ...titlesFrom(crisesIn(quest).join(), (start) => [
      `${start(10)}前夕`,
      `${start(10)}爆发`,
      `面对${start(8)}`,
    ]),
    ...titlesFrom(opening_hook, (start) => [start(12), `从${start(8)}开始`]),
    ...titlesFrom(direction, (start) => [start(12), `向着${start(8)}`]),
    ...titlesFrom(emotional_arc, (start) => [start(12), `那一刻的${start(8)}`]),
    ...keyEventsIn(quest).flatMap(({ name, desc }, index) =>
      titlesFrom(name || desc, (start) => [start(12), `节点${index + 1}：${start(10)}`]),
    ),
    ...titlesFrom(background, (start) => [start(12), `在${start(8)}`]),
    ...genericTitles,
  ]
  return titles
    .filter((title) => title.length >= 2 && title.length <= maxLength && !offeredTitles.includes(title))
    .slice(0, maxTitles)
    .map((title) => ({ title, speaker: '', expression: '' }))
}
