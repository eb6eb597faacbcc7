import type { LibraryKind } from '../../../src/api/records/library.ts'
import { picture } from '../../core/pictures.ts'
import { tableOf } from '../../core/rows.ts'
import { daysAgo } from '../../core/times.ts'
import type { LibraryItemRow, LibraryRatingRow, PresetRow, PublicLibraryRow } from '../rows.ts'

const ownItems: Record<LibraryKind, [name: string, content: string | string[]][]> = {
  scenarios: [
    ['雨夜重逢', '两人在雨中的渡口相遇，先认出的人假装没有认出，由一件旧物戳破。'],
    ['当众对质', '主角在众人面前拿出证据，对方先笑后怒，最后一句话让全场安静。'],
    ['借火', '陌生人借火点烟，火光照亮的一瞬，主角看见了不该看见的疤。'],
  ],
  styles: [
    ['冷静白描', '短句为主，少用形容词，情绪藏在动作里，每段不超过四行。'],
    ['江湖说书', '带一点说书人的口气，善用俗语与停顿，章末必留扣子。'],
  ],
  vocabs: [
    ['江边风物', ['乌篷', '竹篙', '苇花', '缆桩', '潮信']],
    ['器物纹样', ['缠枝', '回纹', '冰裂', '错金']],
  ],
  memes: [
    ['反差萌', ['杀手怕鬼', '将军晕马', '掌门路痴']],
    ['打工人修仙', ['灵石发薪', '宗门绩效', '飞升竞聘']],
  ],
}

export const seedLibraryItems = () =>
  tableOf(
    (Object.keys(ownItems) as LibraryKind[])
      .flatMap((kind) => ownItems[kind].map(([name, content]) => ({ user_id: 1, kind, name, content })))
      .map((row, index): LibraryItemRow => ({ ...row, id: index + 1 })),
  )

const categories = ['bridge', 'style', 'vocabulary', 'meme']

const subjects: [name: string, description: string][] = [
  ['宫宴下毒全流程', '从试菜太监到解药去向，二十个可以直接用的转折点。'],
  ['老派侦探腔', '不动声色的幽默，适合第一人称的探案故事。'],
  ['古代药材与毒理', '从龙骨到附子，性味与相克，写医毒文不再翻书。'],
  ['甲方修仙语录', '把需求评审搬进宗门大会。'],
  ['雪山救援桥段', '失温、断绳与取舍，写实而不拖沓。'],
  ['民国小报文风', '半文半白，标题先声夺人。'],
  ['航海术语集', '从起锚到抢风，附使用场景。'],
  ['社恐主角名场面', '电梯、聚餐与突然来电。'],
  ['密室脱身十二式', '每一式都有代价，避免机械降神。'],
  ['温柔治愈系', '慢镜头、食物与天气，适合小城故事。'],
  ['机甲部件词表', '关节、火控与动力，按位置分类。'],
  ['反派也要打卡', '让反派有通勤、有房租。'],
]

/**
 * Where libraries (collections of writing material) of each category are useful: the part of the text, the length of
 * the work, and the mood.
 */
const recommendedUses = [
  ['章节中段', '长篇', '紧张'],
  ['全文', '', '冷静'],
  ['场景描写', '长篇、短篇', ''],
  ['对话', '短篇', '轻松'],
]
const examples = [
  '“这酒，是谁斟的？”他把杯子转了半圈，没有喝。',
  '雨停了。他数了数伞，少了一把，多了一个人。',
  '',
  '“本宗门推行弹性飞升，加班不算渡劫。”',
]

/** The 48 public libraries fill three pages of the list. */
export const seedPublicLibraries = () =>
  tableOf(
    Array.from({ length: 48 }, (_, index): PublicLibraryRow => {
      const [name, description] = subjects[index % subjects.length]
      const edition = Math.floor(index / subjects.length)
      const creator_name = ['老周讲故事', '南柯一页'][index % 2]
      const [applicable_position, applicable_scale, applicable_mood] =
        recommendedUses[index % recommendedUses.length]
      return {
        id: index + 1,
        category: categories[index % categories.length],
        name: edition ? `${name}·${['贰', '叁', '肆'][edition - 1]}` : name,
        description,
        content: `${description}\n\n使用时先选定场景，再替换人物与器物，保留转折的次序。`,
        example: examples[index % examples.length],
        applicable_position,
        applicable_scale,
        applicable_mood,
        // Some libraries are free: three of the first twenty.
        price: index % 7 === 1 ? 0 : [50, 30, 80][index % 3],
        avg_rating: index % 5 === 4 ? 0 : 5 - (index % 4) * 0.4,
        rating_count: index % 5 === 4 ? 0 : Math.ceil(400 / (index + 1)),
        use_count: Math.round(15_600 / (index + 1)) - 40,
        creator_id: 3 + (index % 2),
        creator_name,
        // The creator 南柯一页 has no avatar.
        creator_avatar: index % 2 ? '' : picture(200, 200, creator_name, 'portrait'),
      }
    }),
  )

export const seedLibraryBanners = () => [
  {
    id: 1,
    title: '宫宴、雪山、密室：十二个月的桥段',
    image: picture(1035, 396, '十二个月的桥段', 'landscape'),
    target_type: 'library',
    target_id: 1,
  },
  {
    id: 2,
    title: '怎样用好一个公有库',
    image: picture(1035, 396, '怎样用好一个公有库', 'landscape'),
    target_type: 'article',
    target_id: 7,
  },
  { id: 3, title: '本月作者榜', image: '', target_type: 'url', target_url: '/ranklist' },
]

/** User 1 has joined four public libraries, one of each category. */
export const seedJoinedLibraries = (): Record<string, number[]> => ({ 1: [1, 2, 3, 4], 2: [] })

export const seedUsedLibraries = (): Record<string, number[]> => ({ 1: [1, 2], 2: [1] })

export const seedLibraryRatings = () =>
  tableOf<LibraryRatingRow>([
    {
      id: 1,
      library_id: 1,
      user_id: 2,
      rating: 5,
      comment: '解药去向那一段直接救了我的第三章。',
      created_at: daysAgo(21),
    },
    { id: 2, library_id: 1, user_id: 3, rating: 4, comment: '', created_at: daysAgo(9) },
    {
      id: 3,
      library_id: 2,
      user_id: 1,
      rating: 4,
      comment: '腔调很稳，对话偶尔要自己收一收。',
      created_at: daysAgo(4),
    },
  ])

export const seedPresets = () =>
  tableOf<PresetRow>([
    {
      id: 1,
      user_id: 1,
      name: '悬疑常用',
      description: '写《长夜渡》时的搭配',
      config: { public_libraries: [1], private_libraries: { scenarios: [{ id: 1 }], styles: [{ id: 4 }] } },
    },
    {
      id: 2,
      user_id: 1,
      name: '轻松日常',
      description: '',
      config: { public_libraries: [], private_libraries: { memes: [{ id: 8 }] } },
    },
  ])
