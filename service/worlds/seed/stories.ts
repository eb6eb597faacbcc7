import { characterNames } from '../../characters/seed/characters.ts'
import { picture } from '../../core/pictures.ts'
import { tableOf, type Table } from '../../core/rows.ts'
import { heatOf, splitAtSpaces, isFavorite, likesOf, owner, pick } from '../../core/seeding.ts'
import type { WorldRow, WorldStoryRow } from '../rows.ts'
import { composeQuest } from './story-ideas.ts'

/** The first 44 stories belong to user 1, the others to user 2. */
const titles = splitAtSpaces(`
  灯灭的那一夜 渡口来信 半张地图 第三个证人 借来的黎明 归舟 雪落无声 她没有回头 空船 夜航 最后的守塔人 明日之信
  糖水铺关门那天 风往北吹 月下无人 拾灯 旧案 镜中人 雾里的门牌 一封退信 三更鼓 迟到的客人 鹭洲旧事 剑与账本
  逆流 长街尽头 盐与火 十二月的列车 无名碑 沉灯 千纸鹤 窗外的鲸 半盏茶 落款为空 旧码头 回声 断弦 山那边 破晓之前
  石榴熟了 消失的站台 纸上城 温酒 归途 半盏灯 最后一条龙 龙灯夜`)
const plots = splitAtSpaces(`
  灯灭的那一夜，有人看见船自己离了岸。
  信送到了，收信的人还没有出生。
  三个证人，说了同一个谎。
  一封寄错的信，让两个陌生人在同一天出发。
  案子已经结了十年，证人今天才开口。
  他们约好不回头，只有一个人做到了。
  最后一班船上多了一位没有影子的客人。`)

const residentCount = 27

/**
 * Returns two main characters and three others, all of them residents of the first world. Every fourth story has 14
 * characters.
 */
function castOf(index: number) {
  const size = index % 4 === 2 ? 14 : 5
  const ids = Array.from({ length: size }, (_, position) => ((index + position * 2) % residentCount) + 1)
  return { main_character_ids: ids.slice(0, 2), supporting_character_ids: ids.slice(2) }
}

export const seedWorldStories = (worlds: Table<WorldRow>) =>
  tableOf(
    titles.map((title, index): WorldStoryRow => {
      // Seven of eight stories are set in the first world, which therefore has a long list of them.
      const worldview_id = index % 8 ? 1 : index + 1
      const description = pick(plots, index)
      const gender = index % 5 < 2 ? 1 : 2
      const cast = castOf(index)
      const hero = characterNames[cast.main_character_ids[0] - 1]
      const quest = composeQuest(hero, worlds[worldview_id].name, gender === 2)
      return {
        id: index + 1,
        user_id: owner(index, 44),
        worldview_id,
        title,
        description,
        cover_image: index % 9 === 5 ? '' : picture(480, 640, title, 'landscape'),
        has_published_comic: index % 4 === 1 ? 1 : 0,
        primary_category: index > 40 ? '都市' : pick(['悬疑', '古言', '奇幻'], index),
        secondary_category: pick(['群像', '单元剧', '治愈', '冒险'], index),
        gender,
        privacy_status: index === 42 ? 0 : 1,
        serial_status: index % 4 === 2 ? 1 : 0,
        chapter_count: (index * 7) % 31,
        like_count: likesOf(index),
        heat: heatOf(index),
        is_favorite: isFavorite(index),
        ...cast,
        objectives: { ...quest, background: description + quest.background },
      }
    }),
  )
