import { waitingMessagesAbout } from '@/components/meeting/waiting-messages'
import type { Speaker } from '@/components/meeting/speaker'
import type { WaitingLine } from '@/components/meeting/useWaitingMessages'

const seatingTemplates = {
  about: [
    '{A} 正在心里排练待会儿要说的话',
    '{A} 姗姗来迟，全场的视线都暗戳戳飘了过去',
    '{A} 靠在门边，打算先观察再开口',
  ],
  between: ['{A} 和 {B} 擦肩而过，谁都没先开口'],
  maxPairs: 4,
}

/** Messages that entertain the user while AI writes the characters' discussion. */
export const buildMeetingLoadingLines = (attendees: readonly Speaker[]): WaitingLine[] =>
  attendees.length
    ? [
        { text: '众人正心怀鬼胎地落座…', speaker: attendees[0] },
        { text: '还有人没到，空气里已经开始较劲…', speaker: attendees.at(-1) },
        { text: '最后一个位置空着，所有人都在猜谁会来' },
        ...waitingMessagesAbout(attendees, seatingTemplates),
      ]
    : [{ text: '角色们正在集合中…' }]

const questTemplates = {
  about: ['{A} 刚才提到的点子很有意思', '{A} 的话里好像藏着线索'],
  between: ['{A} 和 {B} 的立场可能影响本章走向'],
  maxPairs: 3,
}

/** Messages that entertain the user while AI writes the quest (what the new chapter is about). */
export const buildQuestLoadingLines = (attendees: readonly Speaker[]): WaitingLine[] => [
  { text: 'AI 编辑正在翻阅会议记录…', speaker: attendees[0] },
  { text: '正在从讨论里寻找本章方向…', speaker: attendees.at(-1) },
  { text: '任务目标正在慢慢成形…' },
  { text: '潜在危机也还在整理中…' },
  { text: '别急，编辑正在划重点…' },
  ...waitingMessagesAbout(attendees, questTemplates),
]
