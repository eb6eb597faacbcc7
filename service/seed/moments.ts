/*
 * Builds the moments that characters tell and the comments below them. The moments are made from
 * the table of characters, and the comments from the table of moments, so the three have to be
 * seeded in that order. Comments and replies share one table, in which a parent_id of 0 marks a
 * comment.
 */
import { picture } from '../pictures.ts'
import { rowsOf, tableOf, type Table } from '../rows.ts'
import type { CommentRow, MomentRow, OcCharacterRow } from '../store.ts'
import { hoursAgo } from '../times.ts'
import { writerOf } from './users.ts'

const told = `
  今天渡口没有客人。我把灯擦了三遍，擦到能照见自己，才想起来该点了。
  有人问我为什么总走这条路。因为另一条路上，有人等我。
  捡到一封没有落款的信，字很好看，就是太像我写的了。
  学着熬了一锅粥，糊了。邻居说闻着像药，我说本来就是。
  雨下到第七天，屋檐下的燕子都搬走了，只有我还欠着房租。
  旧钟停在三点一刻。修了一下午，它走了，我反而不习惯。
  昨晚梦见自己老了，坐在门口给小孩讲故事，讲的全是今天的事。
  镇上来了个变戏法的，把我的铜钱变没了，到现在还没变回来。
  山上的雪化了，露出去年丢的那只手套，里面住着一窝田鼠。算了，送它们了。
  第一次有人记得我的生日。虽然早了两天，我还是把蜡烛吹了。`
  .trim()
  .split('\n')
  .map((line) => line.trim())

/** Three pages, told by the characters whom others may meet. */
export function seedMoments(characters: Table<OcCharacterRow>) {
  // At least one shared character is needed, as the remainder below would otherwise find no teller
  // and the destructuring would throw.
  const tellers = rowsOf(characters).filter(({ publish_type }) => publish_type === 'co_create')
  return tableOf(
    Array.from({ length: 48 }, (_, index): MomentRow => {
      const { id, name } = tellers[index % tellers.length]
      // The index makes the label differ between two moments of the same teller, while image and
      // thumbnail share it. Their sizes also keep one ratio: 900 by 600 goes with 720 by 480.
      const label = `${name}${index}`
      const isPictured = index % 3 !== 1
      return {
        id: index + 1,
        character_id: id,
        content: told[index % told.length],
        image_url: isPictured ? picture(900, index % 2 ? 1100 : 600, label, 'landscape') : '',
        thumb_url: isPictured ? picture(720, index % 2 ? 880 : 480, label, 'landscape') : '',
        created_at: hoursAgo(index * index * 0.6 + 0.2),
        like_count: (index * 37 + 12) % 120,
      }
    }),
  )
}

const comments = [
  '灯亮着就好，我在对岸看得见。',
  '下次我带一坛酒来，换你讲完后半段。',
  '粥糊了也要喝完，不然它会伤心的。',
  '你是不是又把铜钱藏在左边袖子里了？',
  '看哭了。\n明明什么也没说。',
  '田鼠托我向你问好。',
  '原来你也会怕下雨天。',
]
const replies = [
  '我也带一坛。',
  '那说好了，谁先睡着谁付账。',
  '嘘，别让他听见。',
  '记下了。',
  '哈哈哈，果然是你。',
]

/** How many replies each comment has: of the first moments, and of all others. */
const busy: Record<number, number[]> = { 1: [2, 0, 0, 1], 2: [60, 3], 3: Array(45).fill(0) }
/**
 * Moments beyond the third drop the first id % 5 entries: id 5 keeps all four comments, id 7 keeps
 * two with 2 and 0 replies, and ids 4 and 9 have none.
 */
const usual = [1, 0, 2, 0]

export function seedComments(moments: Table<MomentRow>) {
  const rows: CommentRow[] = []

  // Adds one row and returns its id, which the replies need as their parent. Ids count across all
  // moments.
  function add(target: string, parent: number, hours: number) {
    const id = rows.length + 1
    // Has to be read before the push, which would make the new row the last one. Replies directly
    // follow their comment, so if the row before is also a reply, it stands under the same comment
    // and can be answered.
    const before = rows.at(-1)
    const texts = parent ? replies : comments
    rows.push({
      id,
      target,
      parent_id: parent,
      reply_to_user_id: parent && before?.parent_id && id % 4 === 0 ? before.user_id : 0,
      user_id: id % 3 === 1 ? 1 : writerOf(id * 5).id,
      content: texts[id % texts.length],
      created_at: hoursAgo(hours),
      like_count: (id * 5) % 30,
    })
    return id
  }

  for (const { id } of rowsOf(moments))
    (busy[id] ?? usual.slice(id % 5)).forEach((count, place) => {
      // Later places are older: the first comment is 0.1 hours old, the second 3.1.
      const hours = place * 3 + 0.1
      const comment = add(`moment:${id}`, 0, hours)
      // Spreads the replies evenly between their comment and now. A comment 3.1 hours old with
      // three replies gets them at 2.325, 1.55 and 0.775 hours, so none is older than the comment
      // or in the future.
      for (let reply = 1; reply <= count; reply++)
        add(`moment:${id}`, comment, hours * (1 - reply / (count + 1)))
    })
  return tableOf(rows)
}
