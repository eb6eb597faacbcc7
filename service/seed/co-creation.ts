/*
 * Builds the characters, worlds and stories that users create, plus the visits and chats of user
 * 1. The lists of names set the number of rows, and every other value is worked out from the
 * position in the list, so each run gives the same rows apart from their times. Ids are positions
 * plus one, and visits, chats and stories refer to rows by these numbers without looking them up.
 * Shortening or reordering a list of names can therefore change what they point to.
 */
import { picture } from '../pictures.ts'
import { tableOf } from '../rows.ts'
import type { ChatRow, OcCharacterRow, VisitRow, WorldRow, WorldStoryRow } from '../store.ts'
import { hoursAgo } from '../times.ts'

/** Names, or sentences without a gap in them. */
const inTurn = (text: string) => text.trim().split(/\s+/)

/** The first 45 of each, or 44 of the stories, belong to the first user. */
const people = inTurn(`
  沈渡 苏晴 顾临舟 老船工 白芷 阿翎 守塔人 许沉舟 林知夏 陆沉 白无咎 洛川 苏锦 谢明渊 陈泊 鲛娘
  叶声 周野 裴照 崔小满 阮梨 江屿 赵大有 柳先生 方寻 昭宁 裴衍 维恩 艾琳 程远 念念 沈意 顾南风 云筝
  萧策 季安 编号九 阿满 老魏 小麦 七号 黑猫 温言 老县令 船长 青禾 陆言 龙女阿沅 养龙人 龙骨`)
/**
 * Names are split at white space, so a space inside a name would turn it into two worlds and shift
 * the ids of those after it.
 */
const lands = inTurn(`
  九州行旅图 潮汐纪 紫雾之后 最后一座灯塔 南墙以南 沉船湾 星海拾荒场 糖水镇 雾都 月球背面 昼夜之间 镜中城
  云上驿站 枯井国 风暴眼 山海市舶司 无碑剑冢 锦书阁 废土食堂 大理寺 倒悬森林 盐湖古道 第七码头 纸鸢谷
  长明街 霜降之地 失物招领处 鲸落之海 听雨楼 石榴关 余烬平原 白鹭洲 千灯夜市 钟表匠的阁楼 望乡台 浮冰列岛
  旧书城 蝉鸣小学 断桥镇 萤火隧道 琥珀矿场 回声峡谷 候鸟车站 青铜集 无风带 梧桐里 龙眠山 龙骨滩`)
const tales = inTurn(`
  灯灭的那一夜 渡口来信 半张地图 第三个证人 借来的黎明 归舟 雪落无声 她没有回头 空船 夜航 最后的守塔人 明日之信
  糖水铺关门那天 风往北吹 月下无人 拾灯 旧案 镜中人 雾里的门牌 一封退信 三更鼓 迟到的客人 鹭洲旧事 剑与账本
  逆流 长街尽头 盐与火 十二月的列车 无名碑 沉灯 千纸鹤 窗外的鲸 半盏茶 落款为空 旧码头 回声 断弦 山那边 破晓之前
  石榴熟了 消失的站台 纸上城 温酒 归途 半盏灯 最后一条龙 龙灯夜`)

const lives = inTurn(`
  守着渡口的灯，不肯上岸，也不肯说为什么。
  听雨楼的医女，记得每一个没有付诊金的人。
  会修所有的钟，唯独不修自己的那一只。
  在旧书里捡别人夹进去的秘密。
  会认每一种纸的产地，却认不出写信的人。
  从不把话说完，笑之前总要先抿嘴。
  记得镇上所有人的生日，没有人记得他的。
  一半时间在赶路，另一半时间在后悔。
  说自己不怕黑，睡前总留一盏灯。
  把欠下的人情记在账本里，一笔也没还。`)
const scenes = inTurn(`
  大江把九州分成两半，北岸点灯，南岸听雨。
  潮水每天带走一座岛，又送回另一座。
  紫雾散去以后，人们先重建的是邮局。
  每天傍晚海水退去，露出一条只能走一次的路。
  这里的人出生时就知道自己会在哪一天离开。
  雾从不散，居民靠铃声认路，也靠铃声认人。
  四季同时存在，只隔一道篱笆。
  所有丢失的东西最后都会漂到这里。`)
const plots = inTurn(`
  灯灭的那一夜，有人看见船自己离了岸。
  信送到了，收信的人还没有出生。
  三个证人，说了同一个谎。
  一封寄错的信，让两个陌生人在同一天出发。
  案子已经结了十年，证人今天才开口。
  他们约好不回头，只有一个人做到了。
  最后一班船上多了一位没有影子的客人。`)
/**
 * Eras and genders both have five entries and are picked by the same position, so each era always
 * comes with the same gender. A list of another length would mix them.
 */
const eras = ['ancient', 'fantasy', 'modern', 'vintage', 'future']
const genders = ['male', 'female', 'male', 'other', 'female'] as const

/**
 * Starts over at the end of the list, so short lists can serve any number of rows.
 */
const pick = <T>(choices: readonly T[], index: number) => choices[index % choices.length]
/**
 * Heat falls roughly as 1/n, with an added 0 to 89 that makes it uneven. Position 0 gets 34000 and
 * position 1 gets 17000 + 47 = 17047. Far down, the added part outweighs the fall: position 46
 * gets 725 but position 47 gets 757, so the order of ids is not exactly the order of heat.
 */
const heatOf = (index: number) => Math.round(34_000 / (index + 1)) + ((index * 137) % 90)
const likesOf = (index: number) => Math.round(heatOf(index) / 9)

/**
 * The count is passed in because the limit differs: 45 for characters and worlds, 44 for stories.
 */
const owner = (index: number, count: number) => (index < count ? 1 : 2)
/**
 * Positions 2, 5, 8 and so on stay private. The seeded moments are told only by characters that
 * pass this test.
 */
const isShared = (index: number) => index % 3 !== 2
const isFavorite = (index: number) => (index < 2 ? 1 : 0)

/**
 * Every sixth character, beginning with position 5, has the age 0. The others are between 17 and
 * 56, such as 24 at position 1.
 */
export const seedOcCharacters = () =>
  tableOf(
    people.map((name, index): OcCharacterRow => ({
      id: index + 1,
      user_id: owner(index, 45),
      name,
      gender: pick(genders, index),
      era: pick(eras, index),
      age: index % 6 === 5 ? 0 : 17 + ((index * 7) % 40),
      biography: pick(lives, index),
      portrait_url: picture(600, 800, name, 'portrait'),
      portrait_thumb_url: picture(240, 320, name, 'portrait'),
      publish_type: isShared(index) ? 'co_create' : 'private',
      race_code: pick(['人族', '鲛人', '龙族', '草木妖'], index),
      like_count: likesOf(index),
      heat_score: heatOf(index),
      is_favorite: isFavorite(index),
    })),
  )

/**
 * The covers keep one width but take turns between three heights. The fifth world has no original
 * map, only a cover.
 */
export const seedWorlds = () =>
  tableOf(
    lands.map((name, index): WorldRow => ({
      id: index + 1,
      user_id: owner(index, 45),
      name,
      description: pick(scenes, index),
      map_image_cover: picture(480, pick([640, 480, 560], index), name, 'landscape'),
      map_image_original: index === 4 ? '' : picture(1365, 1024, String(index + 1), 'map'),
      visibility: isShared(index) ? 'public' : 'private',
      type_name: pick(['古风水墨', '航海羊皮纸', '暗黑哥特', '童话绘本'], index),
      like_count: likesOf(index),
      heat_score: heatOf(index),
      is_favorite: isFavorite(index),
    })),
  )

/**
 * A few rows differ on purpose of the list: positions 5, 14, 23 and so on have no cover, and
 * position 42 is the only one with privacy_status 0. Every eighth story, beginning with the first,
 * is set in the world that shares its id, which requires at least as many worlds as the last such
 * id, 41.
 */
export const seedWorldStories = () =>
  tableOf(
    tales.map((title, index): WorldStoryRow => ({
      id: index + 1,
      user_id: owner(index, 44),
      // Most authors meet in the first world.
      worldview_id: index % 8 ? 1 : index + 1,
      title,
      description: pick(plots, index),
      cover_image: index % 9 === 5 ? '' : picture(480, 640, title, 'landscape'),
      has_published_comic: index % 4 === 1 ? 1 : 0,
      primary_category: pick(['悬疑', '古言', '奇幻'], index),
      secondary_category: pick(['群像', '单元剧', '治愈', '冒险'], index),
      gender: index % 5 < 2 ? 1 : 2,
      privacy_status: index === 42 ? 0 : 1,
      serial_status: index % 4 === 2 ? 1 : 0,
      chapter_count: (index * 7) % 31,
      like_count: likesOf(index),
      heat: heatOf(index),
      is_favorite: isFavorite(index),
    })),
  )

/** The first user has lately been everywhere in turn. */
export const seedVisits = () =>
  tableOf(
    Array.from({ length: 45 }, (_, index): VisitRow => ({
      id: index + 1,
      user_id: 1,
      target_type: (['character', 'world', 'story'] as const)[index % 3],
      target_id: index + 1,
      visited_at: hoursAgo(index * 5 + 1),
    })),
  )

/**
 * The last entry is empty, so every seventh chat has no last message.
 */
const lastWords = [
  '你说的那盏灯，还在渡口亮着吗？',
  '船开了，就没有回头的道理。',
  '我记得你的生日，你不记得我的。',
  '信我收到了，落款是明天。',
  '外面下雨了，进来坐坐吧。',
  '别问我从哪里来，问我为什么还没走。',
  '',
]

/**
 * Only the first 43 characters have a chat with user 1. The age grows with the square of the
 * position, so the first chat is 3 minutes old, the second 45 minutes and the last about 51 days.
 */
export const seedChats = () =>
  tableOf(
    people.slice(0, 43).map((_, index): ChatRow => ({
      id: index + 1,
      user_id: 1,
      character_id: index + 1,
      last_message: lastWords[index % lastWords.length],
      last_message_at: hoursAgo(index * index * 0.7 + 0.05),
      is_pinned: 0,
    })),
  )
