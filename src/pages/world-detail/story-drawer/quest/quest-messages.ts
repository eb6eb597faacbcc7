import { waitingMessagesAbout } from '@/components/meeting/waiting-messages'
import type { Speaker } from '@/components/meeting/speaker'
import type { WaitingLine } from '@/components/meeting/useWaitingMessages'

const maleReaderTemplates = {
  about: ['{A} 刚才提到的点子很有意思', '{A} 的态度可能会影响走向', '{A} 的话里好像藏着线索'],
  between: ['{A} 和 {B} 的争执让编辑挠了挠头', '{A} 和 {B} 的立场可能影响大局'],
  maxPairs: 3,
}
const femaleReaderTemplates = {
  about: ['{A} 似乎有话没说完…', '{A} 的眼神里好像藏着什么', '{A} 刚才那句话值得再品一品'],
  between: ['{A} 和 {B} 之间的气氛有些微妙…', '{A} 和 {B} 的分歧还需要再看看'],
  maxPairs: 3,
}

/** Messages that entertain the user while AI writes the quest (what the story is about). */
export const buildQuestLoadingLines = (
  attendants: readonly Speaker[],
  readerGender: 1 | 2,
): WaitingLine[] => [
  { text: 'AI 编辑正在翻阅会议记录…', speaker: attendants[0] },
  { text: '正在从讨论里寻找故事方向…', speaker: attendants.at(-1) },
  { text: '任务目标正在慢慢成形…' },
  { text: '潜在危机也还在整理中…' },
  { text: '别急，编辑正在划重点…' },
  ...waitingMessagesAbout(attendants, readerGender === 2 ? femaleReaderTemplates : maleReaderTemplates),
]
