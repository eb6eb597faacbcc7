import { picture } from '../../core/pictures.ts'
import { tableOf } from '../../core/rows.ts'
import { heatOf, inTurn, isFavorite, isShared, likesOf, owner, pick } from '../../core/seeding.ts'
import type { WorldRow, WorldStoryRow } from '../rows.ts'

/** The first 45 worlds and 44 stories belong to the first user. */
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
