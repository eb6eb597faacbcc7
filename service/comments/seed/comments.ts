import type { MomentRow } from '../../characters/rows.ts'
import { rowsOf, tableOf, type Table } from '../../core/rows.ts'
import { hoursAgo } from '../../core/times.ts'
import { writerOf } from '../../users/seed/users.ts'
import type { CommentRow } from '../rows.ts'

interface CommentTexts {
  comments: string[]
  replies: string[]
}

const aboutMoments: CommentTexts = {
  comments: [
    '灯亮着就好，我在对岸看得见。',
    '下次我带一坛酒来，换你讲完后半段。',
    '粥糊了也要喝完，不然它会伤心的。',
    '你是不是又把铜钱藏在左边袖子里了？',
    '看哭了。\n明明什么也没说。',
    '田鼠托我向你问好。',
    '原来你也会怕下雨天。',
  ],
  replies: [
    '我也带一坛。',
    '那说好了，谁先睡着谁付账。',
    '嘘，别让他听见。',
    '记下了。',
    '哈哈哈，果然是你。',
  ],
}

const aboutWorlds: CommentTexts = {
  comments: [
    '地图放大看，渡口旁边那行小字是谁写的？',
    '想在这里开一间只卖旧信的铺子。',
    '规则写得克制，留白的地方正好给故事。',
    '北边那片雾后面有什么，有人去过吗？',
    '已经写了两章，主角是个不会游泳的船夫。',
    '历法和节气对得上，考据党狂喜。',
    '求作者再补一段旧都的来历。\n我的主角想回去看看。',
    '每次打开都像真的走进去了一样。',
  ],
  replies: [
    '我也注意到了，像是故意留的。',
    '同问，等一个答案。',
    '去过，雾里有灯。',
    '写好了记得喊我来看。',
    '下个月会补上。',
    '这条我记进设定里了。',
  ],
}

/**
 * The number of replies to each comment, the newest comment first. The keys name the commented content: `moment:1` is
 * the first post by a character, and `worldview:1` the first world.
 */
const replyCounts: Record<string, number[]> = {
  'moment:1': [2, 0, 0, 1],
  'moment:2': [60, 3],
  'moment:3': Array(45).fill(0),
  'worldview:1': [3, 0, 60, 1, ...Array(42).fill(0)],
  'worldview:3': [],
}
// For content that is not listed in `replyCounts`: the number of replies to each of its four comments. Some content
// gets fewer comments, depending on its id.
const usualReplyCounts = [1, 0, 2, 0]

/**
 * Creates comments on characters' posts, worlds, stories and characters. A few of them have enough comments or
 * replies to fill three pages.
 */
export function seedComments(moments: Table<MomentRow>) {
  const rows: CommentRow[] = []
  /**
   * A counter that selects the author and text of each comment. It restarts at 0 after the comments on characters'
   * posts. Otherwise, one more such post in the seed data would change all comments on worlds and stories.
   */
  let turn = 0

  function add(target: string, texts: string[], parent: number, hours: number) {
    const id = rows.length + 1
    turn++
    const previousRow = rows.at(-1)
    rows.push({
      id,
      target,
      parent_id: parent,
      reply_to_user_id: parent && previousRow?.parent_id && turn % 4 === 0 ? previousRow.user_id : 0,
      user_id: turn % 3 === 1 ? 1 : writerOf(turn * 5).id,
      content: texts[turn % texts.length],
      created_at: hoursAgo(hours),
      like_count: (turn * 5) % 30,
    })
    return id
  }

  function addComments(target: string, id: number, { comments, replies }: CommentTexts) {
    ;(replyCounts[target] ?? usualReplyCounts.slice(id % 5)).forEach((count, index) => {
      const hours = index * 3 + 0.1
      const comment = add(target, comments, 0, hours)
      for (let reply = 1; reply <= count; reply++)
        add(target, replies, comment, hours * (1 - reply / (count + 1)))
    })
  }

  for (const { id } of rowsOf(moments)) addComments(`moment:${id}`, id, aboutMoments)
  turn = 0
  for (const kind of ['worldview', 'story', 'character'])
    for (let id = 1; id <= 12; id++) addComments(`${kind}:${id}`, id, aboutWorlds)
  return tableOf(rows)
}
