import { picture } from '../../core/pictures.ts'
import { rowsOf, tableOf, type Table } from '../../core/rows.ts'
import { hoursAgo } from '../../core/times.ts'
import type { MomentRow, OcCharacterRow } from '../rows.ts'

const texts = `
  今天渡口没有客人。我把灯擦了三遍，擦到能照见自己，才想起来该点了。
  有人问我为什么总走这条路。因为另一条路上，有人等我。
  捡到一封没有落款的信，字很好看，就是太像我写的了。
  学着熬了一锅粥，糊了。邻居说闻着像药，我说本来就是。
  雨下到第七天，屋檐下的燕子都搬走了，只有我还欠着房租。
  旧钟停在三点一刻。修了一下午，它走了，我反而不习惯。
  昨晚梦见自己老了，坐在门口给小孩讲故事，讲的全是今天的事。
  镇上来了个变戏法的，把我的铜钱变没了，到现在还没变回来。
  山上的雪化了，露出去年丢的那只手套，里面住着一窝田鼠。算了，送它们了。
  第一次有人记得我的生日。虽然早了两天，我还是把蜡烛吹了。
  对岸新开了一家茶铺，招牌上的字缺了一点。我每天路过，每天替它补一次。
  船桨断了一支。剩下的那支说，慢一点也能到。`
  .trim()
  .split('\n')
  .map((line) => line.trim())

const sharedCount = 48
const firstCharacterCount = 10
/**
 * Returns the text of a moment (a short post by a character). The last ten moments are by the first character, who
 * has already posted the texts 0 and 4. So these ten moments use the other texts.
 */
const textAt = (index: number) =>
  index < sharedCount
    ? texts[index % 10]
    : texts.filter((_, place) => place !== 0 && place !== 4)[index - sharedCount]
const places = [{ location_text: '听雨楼', location_link: '/world/1' }, { location_text: '旧渡口' }] as const

/**
 * Creates enough moments to fill three pages of a list. The public characters post in turn. After that, the first of
 * them posts ten more.
 */
export function seedMoments(characters: Table<OcCharacterRow>) {
  const tellers = rowsOf(characters).filter(({ publish_type }) => publish_type === 'co_create')
  return tableOf(
    Array.from({ length: sharedCount + firstCharacterCount }, (_, index): MomentRow => {
      const { id, name } = tellers[index < sharedCount ? index % tellers.length : 0]
      const label = `${name}${index}`
      const isPictured = index % 3 !== 1
      return {
        id: index + 1,
        character_id: id,
        content: textAt(index),
        image_url: isPictured ? picture(900, index % 2 ? 1100 : 600, label, 'landscape') : '',
        thumb_url: isPictured ? picture(720, index % 2 ? 880 : 480, label, 'landscape') : '',
        created_at: hoursAgo(index * index * 0.6 + 0.2),
        like_count: (index * 37 + 12) % 120,
        ...places[index % 5],
      }
    }),
  )
}
