import type { ChapterQuest, TitleSuggestion } from '@/api/records/world-story'
import { crisesIn, nodesIn } from '../quest/quest'

const longest = 20
const most = 5
const always = [
  '风波再起',
  '暗流涌动',
  '命运转折',
  '生死一线',
  '破局时刻',
  '深夜密谈',
  '意外重逢',
  '新的危机',
]

/** What may be made of a text, if there is one; the numbers are the characters that are taken of it. */
const made = (text: unknown, of: (start: (length: number) => string) => string[]) => {
  const whole = String(text ?? '').trim()
  return whole ? of((length) => whole.slice(0, length)) : []
}

/** Titles for when nobody has thought of any: made from the quest, none of them known already. */
export function buildFallbackTitles(quest: ChapterQuest, known: readonly string[]): TitleSuggestion[] {
  const { opening_hook, direction, emotional_arc, background } = quest
  const titles = [
    ...made(crisesIn(quest).join(), (start) => [`${start(10)}前夕`, `${start(10)}爆发`, `面对${start(8)}`]),
    ...made(opening_hook, (start) => [start(12), `从${start(8)}开始`]),
    ...made(direction, (start) => [start(12), `向着${start(8)}`]),
    ...made(emotional_arc, (start) => [start(12), `那一刻的${start(8)}`]),
    ...nodesIn(quest).flatMap(({ name, desc }, place) =>
      made(name || desc, (start) => [start(12), `节点${place + 1}：${start(10)}`]),
    ),
    ...made(background, (start) => [start(12), `在${start(8)}`]),
    ...always,
  ]
  return titles
    .filter((title) => title.length >= 2 && title.length <= longest && !known.includes(title))
    .slice(0, most)
    .map((title) => ({ title, speaker: '', expression: '' }))
}
