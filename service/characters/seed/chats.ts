import { rowsOf, tableOf, type Table } from '../../core/rows.ts'
import { hoursAgo } from '../../core/times.ts'
import type { ChatRow, OcCharacterRow } from '../rows.ts'

const lastWords = [
  '你说的那盏灯，还在渡口亮着吗？',
  '船开了，就没有回头的道理。',
  '我记得你的生日，你不记得我的。',
  '信我收到了，落款是明天。',
  '外面下雨了，进来坐坐吧。',
  '别问我从哪里来，问我为什么还没走。',
  '',
]

export const newChat = () =>
  ({
    is_pinned: 0,
    moment_type: 'none',
    moment_id: 0,
    no_deduct_tip: 0,
    wallpaper_url: '',
    ui: {},
  }) as const

/** How many times the app has to load the messages of a new chat until the character's greeting appears. */
export const greetingPolls = 2

export const seedChats = (characters: Table<OcCharacterRow>) =>
  tableOf(
    rowsOf(characters)
      .slice(0, 43)
      .map(({ id }, index): ChatRow => ({
        id: index + 1,
        user_id: 1,
        character_id: id,
        last_message: lastWords[index % lastWords.length],
        last_message_at: hoursAgo(index * index * 0.7 + 0.05),
        greeting_in: lastWords[index % lastWords.length] ? 0 : greetingPolls,
        ...newChat(),
      })),
  )
