import type { StoryCastMember } from '@/api/records/world-story'
import { waitingMessagesAbout } from '@/components/meeting/waiting-messages'
import type { WaitingLine } from '@/components/meeting/useWaitingMessages'

const maleReaderTemplates = {
  about: [
    '{A} 正在赶来，一副"有事快说"的表情',
    '{A} 靠在门边，打算先观察再开口',
    '{A} 已经在盘算待会儿怎么压过别人一头',
    '{A} 骂骂咧咧地推开了门',
    '{A} 一边走一边算这笔账值多少钱',
  ],
  between: ['{A} 和 {B} 互相看不顺眼，但都没先发作', '{A} 瞥了 {B} 一眼，把手按在了腰间的家伙上'],
  maxPairs: 4,
}
const femaleReaderTemplates = {
  about: [
    '{A} 低头整理衣角，假装没注意到旁人目光',
    '{A} 选了一个能看见所有人的角落坐下',
    '{A} 正在心里排练待会儿要说的话',
    '{A} 姗姗来迟，全场的视线都暗戳戳飘了过去',
    '{A} 端着茶杯，借着喝茶偷瞄其他人的表情',
  ],
  between: ['{A} 和 {B} 擦肩而过，谁都没先开口', '{A} 偷看了 {B} 一眼，又迅速移开视线'],
  maxPairs: 4,
}

/** Messages for a meeting of the world's own characters with guests from elsewhere. */
function guestMessages(attendants: StoryCastMember[]): WaitingLine[] {
  const named = attendants.filter(({ name }) => name)
  const guest = named.find(({ source }) => source !== 'world_main')
  const native = named.find(({ source }) => source === 'world_main')
  return [
    ...(guest
      ? [
          { text: `${guest.name} 还在消化这个世界的规则`, speaker: guest },
          { text: `原住民们正在悄悄打量 ${guest.name}`, speaker: native },
          { text: `${guest.name} 对桌上的本地茶水露出了迷惑的表情`, speaker: guest },
        ]
      : []),
    ...(native
      ? [
          { text: `${native.name} 已经等得不耐烦了`, speaker: native },
          { text: `${native.name} 敲了敲桌子："外地人什么时候到齐？"`, speaker: native },
        ]
      : []),
  ]
}

/** Shown while the service generates the discussion: how the characters arrive and take their seats. */
export const buildMeetingLoadingLines = (
  attendants: StoryCastMember[],
  readerGender: 1 | 2,
): WaitingLine[] => [
  { text: '众人正心怀鬼胎地落座…', speaker: attendants[0] },
  { text: '还有人没到，空气里已经开始较劲…', speaker: attendants.at(-1) },
  { text: '最后一个位置空着，所有人都在猜谁会来' },
  ...waitingMessagesAbout(attendants, readerGender === 2 ? femaleReaderTemplates : maleReaderTemplates),
  ...guestMessages(attendants),
]
