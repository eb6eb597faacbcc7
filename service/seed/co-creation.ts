import { picture } from '../pictures.ts'
import { tableOf } from '../rows.ts'
import type { ChatRow, OcCharacterRow, VisitRow, WorldRow, WorldStoryRow } from '../store.ts'
import { hoursAgo } from '../times.ts'

const names = (text: string) => text.trim().split(/\s+/)

/** The last two belong to the second user. */
const people = names(`
  沈渡 苏晴 顾临舟 老船工 白芷 阿翎 守塔人 许沉舟 林知夏 陆沉 白无咎 洛川 苏锦 谢明渊 陈泊 鲛娘
  叶声 周野 裴照 崔小满 阮梨 江屿 赵大有 柳先生 方寻 昭宁 裴衍 维恩 艾琳 程远 念念 沈意 顾南风 云筝
  萧策 季安 编号九 阿满 老魏 小麦 七号 黑猫 温言 老县令 船长 青禾 陆言`)
const lands = names(`
  九州行旅图 潮汐纪 紫雾之后 最后一座灯塔 南墙以南 沉船湾 星海拾荒场 糖水镇 雾都 月球背面 昼夜之间 镜中城
  云上驿站 枯井国 风暴眼 山海市舶司 无碑剑冢 锦书阁 废土食堂 大理寺 倒悬森林 盐湖古道 第七码头 纸鸢谷
  长明街 霜降之地 失物招领处 鲸落之海 听雨楼 石榴关 余烬平原 白鹭洲 千灯夜市 钟表匠的阁楼 望乡台 浮冰列岛
  旧书城 蝉鸣小学 断桥镇 萤火隧道 琥珀矿场 回声峡谷 候鸟车站 青铜集 无风带 梧桐里`)
const tales = names(`
  灯灭的那一夜 渡口来信 半张地图 第三个证人 借来的黎明 归舟 雪落无声 她没有回头 空船 夜航 最后的守塔人 明日之信
  糖水铺关门那天 风往北吹 月下无人 拾灯 旧案 镜中人 雾里的门牌 一封退信 三更鼓 迟到的客人 鹭洲旧事 剑与账本
  逆流 长街尽头 盐与火 十二月的列车 无名碑 沉灯 千纸鹤 窗外的鲸 半盏茶 落款为空 旧码头 回声 断弦 山那边 破晓之前
  石榴熟了 消失的站台 纸上城 温酒 归途 半盏灯`)

const owner = (index: number, count: number) => (index < count ? 1 : 2)
const isShared = (index: number) => index % 3 !== 2
const isFavorite = (index: number) => (index < 2 ? 1 : 0)

export const seedOcCharacters = () =>
  tableOf(
    people.map((name, index): OcCharacterRow => ({
      id: index + 1,
      user_id: owner(index, 45),
      name,
      portrait_url: picture(600, 800, name, 'portrait'),
      portrait_thumb_url: picture(240, 320, name, 'portrait'),
      publish_type: isShared(index) ? 'co_create' : 'private',
      is_favorite: isFavorite(index),
    })),
  )

export const seedWorlds = () =>
  tableOf(
    lands.map((name, index): WorldRow => ({
      id: index + 1,
      user_id: owner(index, 45),
      name,
      map_image_cover: picture(480, 640, name, 'landscape'),
      visibility: isShared(index) ? 'public' : 'private',
      is_favorite: isFavorite(index),
    })),
  )

export const seedWorldStories = () =>
  tableOf(
    tales.map((title, index): WorldStoryRow => ({
      id: index + 1,
      user_id: owner(index, 44),
      worldview_id: index + 1,
      title,
      cover_image: picture(480, 640, title, 'landscape'),
      has_published_comic: index % 4 === 1 ? 1 : 0,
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

const lastWords = [
  '你说的那盏灯，还在渡口亮着吗？',
  '船开了，就没有回头的道理。',
  '我记得你的生日，你不记得我的。',
  '信我收到了，落款是明天。',
  '外面下雨了，进来坐坐吧。',
  '别问我从哪里来，问我为什么还没走。',
  '',
]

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
