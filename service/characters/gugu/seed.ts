import { picture } from '../../core/pictures.ts'
import { rowsOf, tableOf, type Table } from '../../core/rows.ts'
import { splitAtSpaces, pick } from '../../core/seeding.ts'
import { daysAgo } from '../../core/times.ts'
import type { OcCharacterRow } from '../rows.ts'
import type { AdventureRow, GuguLogRow, PlayRow } from './rows.ts'

const categories = splitAtSpaces('生活场景 海报封面 形象造型 季节节日 漫画手账 艺术风格 职业主题 趣味周边')
const names = splitAtSpaces(`
  雨夜访客 借来的伞 无人的戏台 第三盏灯 沉船上的钟 雪地里的脚印 午夜集市 会说话的井 迷路的邮差 最后一班渡船
  旧书店的地窖 月下对弈 失踪的新娘 纸人巷 风筝上的字 一日掌柜 灯会走散 海报上的人 换季的衣裳 第一场雪
  四格日记 水墨长卷 值夜的大夫 钥匙扣里的人 屋顶晚餐 车站告别 年夜饭 木刻肖像 钟表学徒 贴纸一整页`)
const descriptions = splitAtSpaces(`
  雨下到第三夜，门被敲响了。看看谁会来开门。
  借一样东西，还一段故事。
  灯还亮着，台下却没有人。`)

const params = [
  { key: 'weather', label: '那天的天气', type: 'select', required: true, options: ['细雨', '大雪', '起雾'] },
  {
    key: 'keepsake',
    label: '随身带着的东西',
    type: 'input',
    required: true,
    max: 20,
    placeholder: '比如一把旧伞',
  },
  { key: 'line', label: '想听TA说的一句话', type: 'input' },
]

/**
 * Creates enough adventures to fill three pages of the list from which the user can choose. The first five are
 * unlocked from the start. For some adventures, the user has to enter details of the story, such as the weather.
 */
export const seedPlays = () =>
  tableOf(
    names.map((name, index): PlayRow => {
      const isOwn = index % 5 === 0
      return {
        id: index + 1,
        name,
        description: pick(descriptions, index),
        category: pick(categories, index),
        is_limited: index % 9 === 7 ? 1 : 0,
        cost_words: index === 1 ? 0 : pick([10_000, 8000, 12_000], index),
        unlock_gugu: index < 5 ? 0 : index * 10,
        has_params: isOwn ? 1 : 0,
        param_config: isOwn ? params : [],
      }
    }),
  )

const remembered = ['那一夜的雨下了很久', '谁也没有说破', '回来时天已经亮了']

/**
 * Creates 45 finished adventures for each character, which fill three pages of the character's list of adventures.
 * Every third adventure has no picture.
 */
export const seedAdventures = (characters: Table<OcCharacterRow>) =>
  tableOf(
    rowsOf(characters).flatMap(({ id: character_id }) =>
      Array.from({ length: 45 }, (_, index): AdventureRow => {
        const round = Math.floor(index / 15)
        const label = `奇遇${character_id}-${index}`
        return {
          id: character_id * 100 + index,
          user_id: 0,
          character_id,
          play_id: (index % 15) + 1,
          title: `${names[index % 15]}${round ? `·${round + 1}` : ''}`,
          story: pick(remembered, index),
          image_url: index % 3 ? picture(900, 1600, label, 'landscape') : '',
          thumb_url: index % 3 ? picture(240, 240, label, 'landscape') : '',
          cost_words: 500,
          client_token: '',
          polls: 0,
          state: 'done',
          gugu_delta: 5,
          is_moment_event: 0,
          moment_published: 0,
          created_at: daysAgo(index * 2 + 1),
        }
      }),
    ),
  )

const deeds = [
  { kind: 'chat', action_text: '角色对话', delta: 1 },
  { kind: 'portrait', action_text: '立绘制作', delta: 1 },
  { kind: 'comment', action_text: '评论角色', delta: 1 },
  { kind: 'chat', action_text: '角色对话', delta: 0 },
  { kind: 'adventure', action_text: '咕咕奇遇', delta: 5 },
]

/** Creates 40 changes of a user's 咕咕值 (points that the user collects with a character), one for each day. */
export const seedGuguLogs = () =>
  tableOf(
    Array.from({ length: 40 }, (_, index): GuguLogRow => ({
      id: index + 1,
      user_id: 1,
      character_id: 1,
      ...pick(deeds, index),
      created_at: daysAgo(41 - index),
    })),
  )
