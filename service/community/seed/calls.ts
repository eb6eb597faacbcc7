import { tableOf } from '../../core/rows.ts'
import { daysAgo } from '../../core/times.ts'
import type { CallRow } from '../rows.ts'

/** Title, platform, category and summary of each call for submissions, separated by `|`. */
const calls = `
  渡口征文·写一盏不肯熄灭的灯|渡口文学|短篇|写一个人、一盏灯，和他守着它的理由。三千到八千字。
  龙鳞奖·东方幻想长篇征集|青铜工作室|玄幻|龙可以不出场，但它的影子要落在每一个人身上。
  第三届无名镇悬疑短篇赛|夜航船|悬疑|一座镇子、一桩旧案，最后一页之前不许揭晓。
  春水煎茶：古言新声|锦书阁|古言|女主有自己的营生，感情线不必圆满。
  一万字写完一生|半日闲|短篇|从出生到告别，只给你一万字。
  星海拾荒者科幻季|深空回声|科幻|写宇宙里的小人物：修船的、送信的、守灯塔的。
  给反派一次开口的机会|夜航船|悬疑|全文由反派自述，读者要在结尾犹豫一秒。
  小城食事|半日闲|现实|一道菜，一条街，一代人。欢迎方言。
  江湖夜雨武侠微小说|青铜工作室|武侠|八百字以内，一招见生死。
  写给十六岁的自己|渡口文学|青春|不要说教，只要那年夏天的风。
  山海异闻录·新编|锦书阁|玄幻|从一只古书里的异兽写起，给它一个今天的住处。
  深夜便利店故事会|半日闲|现实|凌晨两点推门进来的人，各有各的来处。
  潮汐纪联合世界观征稿|深空回声|科幻|在共享世界里写下你的那一座岛。
  无对白短篇挑战|渡口文学|短篇|整篇没有一句对话，让动作替他们说。
  龙舟与渡船：端午民俗故事|锦书阁|民俗|鼓声、艾草与河上的旧规矩。
  末班车之后|夜航船|悬疑|末班车开走了，站台上还剩两个人。
  废土食堂轻小说征集|深空回声|轻小说|世界已经结束，晚饭还要继续。
  一封退回的信|渡口文学|情感|信被退回三次，第四次有人拆开了它。
  师父的最后一课|青铜工作室|武侠|师徒题材，一万五千字以内。
  职场人的逆袭日记|半日闲|现实|真实行业细节优先，悬浮情节慎投。
  镜中城短剧剧本征集|夜航船|剧本|六十集以内，每集留一个钩子。
  女性群像长篇计划|锦书阁|现实|至少三位女性主角，各自有始有终。
  猫的十二种职业|半日闲|轻小说|每篇一只猫、一份工作、一次辞职。
  雪夜访客|夜航船|悬疑|大雪封山，敲门声响了两次。
  盐湖古道历史小说赛|青铜工作室|历史|商队、驿站与一笔算不清的账。
  写一个不会说谎的人|渡口文学|短篇|他第一次说谎，是为了让所有人相信真话。
  月球背面少年科幻|深空回声|科幻|写给十二岁以上读者，保留好奇与敬畏。
  旧书店奇谭|锦书阁|奇幻|每本旧书里夹着一位前主人的秘密。
  听雨楼诗词同题|渡口文学|诗词|以“听雨”为题，体裁不限。
  第一章擂台|半日闲|开篇|只交第一章，由读者投票决定谁写下去。
  冬至征文·归途|渡口文学|短篇|一年里最长的夜，有人在往回走。
  机甲少女的休息日|深空回声|轻小说|没有战斗的一天，也可以惊心动魄。
  白鹭洲旧事|青铜工作室|历史|以一座沙洲的百年为线索。`
const sponsors = ['编辑部直签', '奖金池 5 万元', '入选作品出版', '新人扶持计划']

/**
 * Returns the deadline of a call for submissions. Most are a date without a time, and some include the hour. The
 * ninth call for submissions has no deadline.
 */
function deadlineAt(index: number, hasEnded: boolean) {
  if (index === 8) return ''
  const day = daysAgo(hasEnded ? index : -3 - index * 4).slice(0, 10)
  return index % 5 === 3 ? `${day} 18:00` : day
}

/** Creates enough open calls for submissions to fill three pages of their list, and eight archived ones. */
export const seedCalls = () =>
  tableOf(
    calls
      .trim()
      .split('\n')
      .map((line, index, { length }): CallRow => {
        const [title, platform, category, summary] = line.trim().split('|')
        const hasEnded = index >= length - 8
        return {
          id: index + 1,
          title,
          platform,
          category,
          summary,
          sponsor: sponsors[index % sponsors.length],
          deadline: deadlineAt(index, hasEnded),
          // One address contains a space by mistake, as copied addresses sometimes do.
          target_url: `https://example.com/calls/${index === 5 ? ' ' : ''}${index + 1}`,
          archived: hasEnded,
          pin_priority: index === 0 ? 5 : 0,
        }
      }),
  )
