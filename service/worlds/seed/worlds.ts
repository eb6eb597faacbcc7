import { picture } from '../../core/pictures.ts'
import { tableOf } from '../../core/rows.ts'
import { heatOf, splitAtSpaces, isFavorite, isShared, likesOf, owner, pick } from '../../core/seeding.ts'
import type { WorldRow } from '../rows.ts'

/** The first 45 worlds belong to user 1, the others to user 2. */
const worldNames = splitAtSpaces(`
  九州行旅图 潮汐纪 紫雾之后 最后一座灯塔 南墙以南 沉船湾 星海拾荒场 糖水镇 雾都 月球背面 昼夜之间 镜中城
  云上驿站 枯井国 风暴眼 山海市舶司 无碑剑冢 锦书阁 废土食堂 大理寺 倒悬森林 盐湖古道 第七码头 纸鸢谷
  长明街 霜降之地 失物招领处 鲸落之海 听雨楼 石榴关 余烬平原 白鹭洲 千灯夜市 钟表匠的阁楼 望乡台 浮冰列岛
  旧书城 蝉鸣小学 断桥镇 萤火隧道 琥珀矿场 回声峡谷 候鸟车站 青铜集 无风带 梧桐里 龙眠山 龙骨滩`)

const descriptions = splitAtSpaces(`
  大江把九州分成两半，北岸点灯，南岸听雨。
  潮水每天带走一座岛，又送回另一座。
  紫雾散去以后，人们先重建的是邮局。
  每天傍晚海水退去，露出一条只能走一次的路。
  这里的人出生时就知道自己会在哪一天离开。
  雾从不散，居民靠铃声认路，也靠铃声认人。
  四季同时存在，只隔一道篱笆。
  所有丢失的东西最后都会漂到这里。`)

export const seedWorlds = () =>
  tableOf(
    worldNames.map((name, index): WorldRow => ({
      id: index + 1,
      user_id: owner(index, 45),
      name,
      description: pick(descriptions, index),
      map_image_cover: picture(480, pick([640, 480, 560], index), name, 'landscape'),
      map_image_original: index === 4 ? '' : picture(1365, 1024, String(index + 1), 'map'),
      visibility: isShared(index) ? 'public' : 'private',
      type_name: pick(['古风水墨', '航海羊皮纸', '暗黑哥特', '童话绘本'], index),
      like_count: likesOf(index),
      heat_score: heatOf(index),
      is_favorite: isFavorite(index),
    })),
  )
