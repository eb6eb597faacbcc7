import { picture } from '../../core/pictures.ts'
import { daysAgo, hoursAgo } from '../../core/times.ts'
import { writerOf } from '../../users/seed/users.ts'
import type { HelpState, HelpTerms, PostRow } from '../rows.ts'

/**
 * Title, category and text of each post, separated by `|`. If the text begins with `*`, it is not the text of the
 * post, but an answer to it, which the feeds show instead. Requests for help (求助) also have a state and a bounty
 * (coins for the best answer). The state `refund` means that the bounty will be returned.
 */
const posts = `
  你们会为配角单独写小传吗？|写作讨论|写到第三卷，发现读者最喜欢的是只出场两次的船工。
  卡在第十二章，主角该不该回头|求助|他已经上了船，可是码头上有人喊他的名字。|open|40
  龙这个意象，还能写出新意吗？|写作讨论|*把它写成天气。没有人见过它，但每个人出门前都会抬头看一眼。
  日更三个月，我学会了提前收工|经验分享|停在一句话的中间，第二天坐下就能接着写。
  大纲写得越细，越不想动笔怎么办|写作讨论|*把结局留白，给自己一个翻下一页的理由。
  求一个古代船运的靠谱参考|求助|想写漕运，又怕把吃水和载重写错。|open|20
  第一人称写群像，视角怎么切|写作讨论|试过每章换人，读者说像在换频道。
  被退稿七次之后，我改了开头三百字|经验分享|删掉天气，删掉梦，留下一把丢失的钥匙。
  反派的名字是不是应该好听一点|写作讨论|*名字好听，读者才会在他倒下时停一停。
  大家怎么记录突然冒出来的句子|写作讨论|我写在外卖小票背面，已经攒了一抽屉。
  感情线总被说太快，求看看节奏|求助|第五章牵手，第六章吵架，第七章一起逃命。|selection|20
  写完一本书是什么感觉|经验分享|像送走住了一年的客人，屋里忽然很安静。
  战斗场面写成流水账了|求助|你一拳我一脚，自己读着都困。|review|60
  有没有适合写雨夜的背景音|写作讨论|最好没有雷，雷一响我就想写凶案。
  怎么让读者记住一座虚构的城|经验分享|给它一种气味，一条近路，一个大家都绕着走的地方。
  主角太聪明，作者跟不上|写作讨论|*让他聪明在一件事上，其余的地方笨一点。
  短篇结尾要不要把话说满|写作讨论|我总忍不住替人物多解释一句。
  龙女和守塔人的关系，这样转折合理吗|求助|她救过他一次，他却一直以为那是风。|proposed|60
  三十岁才开始写小说，晚不晚|写作讨论|*你写的每一页，都比没写的那一页早。
  对话里的方言，用到几分合适|写作讨论|全用怕看不懂，不用又没了味道。
  我把废稿做成了一个角色|经验分享|他知道自己被删过三次，所以格外惜命。
  多线叙事的时间表怎么排|求助|三条线汇合的那天，有人还在路上。|disputed|40
  开书前你会先写结局吗|写作讨论|先写最后一句，再想怎么走到那里。
  人物口头禅会不会很出戏|写作讨论|*出现三次是性格，出现三十次是故障。
  如何写好一场沉默的晚饭|经验分享|写筷子，写汤凉了，写谁先放下碗。
  修仙文的经济体系求捋一捋|求助|灵石到底会不会通货膨胀？|paid|20
  写悬疑要不要先告诉读者凶手|写作讨论|知道是谁，反而更想知道为什么。
  睡前灵感很多，早上全忘了|写作讨论|枕边放支笔，字丑一点没关系。
  给笔下的世界画地图有用吗|经验分享|画完才发现，主角昨天翻过的山今天不见了。
  朋友说我的女主像男主换了名字|求助|想听听大家怎么写出她自己的欲望。|closed|100
  一本书可以没有反派吗|写作讨论|*可以，但要有一个谁也绕不过去的冬天。
  十万字以后还要不要改设定|写作讨论|改，就得从第一章开始还债。
  怎么给章节起名|经验分享|取这一章里最小的一件东西。
  写不出吵架的戏，因为我不吵架|求助|他们总是说两句就互相道歉了。|open|80
  旧城改造的题材，怎么避开说教|求助|我写着写着就替拆迁队和钉子户都讲完了道理。|refund|50
  第三人称写得像摄像机，求解|求助|人物在动，风景在动，可是没有谁在疼。|open|0
  写信体的小说，读者会嫌慢吗|写作讨论|两个人一年只通四封信，故事却要走完十年。
  民国的学堂一天怎么过|求助|想写一个敲钟的校工，不知道他几点起床。|paid|30
  主角的秘密该在第几章说破|求助|藏到第二十章，我自己都快忘了他有秘密。|open|15
  你删过最舍不得的一段是什么|写作讨论|我删过一场三千字的雪，现在偶尔还会梦见它。
  配角抢戏，要不要让他走|求助|他只是个卖豆腐的，读者却天天问他的下落。|selection|25
  军旅题材的称呼总写错|求助|编辑说我的连长说话像班主任。|closed|0
  怎样让两个人的重逢不落俗套|求助|火车站、雨天、旧伞，我一样都不想用。|open|60
  写群戏时，谁先开口|写作讨论|一桌八个人吃饭，我常常写到第三个就忘了第六个。
  小镇医生的日常求补充|求助|他不救大命，只看牙疼、崴脚和睡不着。|proposed|20
  连载断更一个月，怎么回来|求助|想写一章道歉，又怕道歉比断更更难看。|open|0
  古代的灯油够点一整夜吗|求助|我的女主要抄一夜的经，不能让灯先灭。|paid|10
  方言写作会不会挡住读者|写作讨论|外婆说的那句话，换成普通话就不疼了。
  双时间线怎么标明年份才自然|求助|每章开头写年份像在交作业。|review|35
  反派的动机太弱，怎么补|求助|他想毁灭世界，原因是那天没睡好。|open|55
  给孩子看的故事，能写死亡吗|求助|故事里的老狗活不过这个冬天。|disputed|80
  写雨的词用完了|写作讨论|淅沥、滂沱、绵绵，第三次下雨时我只好让它停电。
  旁白太多，怎么交还给人物|求助|我总站在人物前面替他们挡风。|open|0
  科幻里的食物该怎么命名|求助|叫营养膏太旧，叫红烧肉又太香。|open|12
  悬疑线索埋得太深了|求助|结局揭开以后，三个读者问我凶手是谁。|closed|30
  不会写景，可以不写吗|写作讨论|我的人物总是在一片空白里说话。
  想写一个沉默的女主|求助|她不是害羞，是觉得话说多了会漏。|open|70
  求一个不吃惊的结尾|求助|前面太热闹，最后一章只想让大家安静地散。|refund|25
  章末的钩子越来越假|求助|已经连续十二章有人敲门了。|open|0
  书里的歌词自己写还是引用|写作讨论|那首歌要唱三次，一次比一次短。
  打斗之后，人物怎么喘口气|求助|他们打完立刻谈恋爱，读者说来不及包扎。|paid|20
  写乡村怕写成风景画|求助|我离开村子十五年，只记得好看的那部分。|open|55`

const lines = posts
  .trim()
  .split('\n')
  .map((line) => line.trim().split('|'))

/**
 * The last paragraph of each post. It follows the text from `lines`. If that text begins with `*`, it is an answer to
 * the post, and the post consists of this paragraph only.
 */
const backgrounds = [
  '前两版都写在手机里，地铁上改的。第一版太满，第二版太空，现在不知道该往哪边退。',
  '我把相关的三章都打印出来了，用铅笔划了一遍，划掉的比留下的多。想先听听大家的做法，再决定动不动它。',
  '写作群里有人说按直觉来，可是我的直觉每天都不一样。你们有没有一个不会骗人的办法？',
  '例子不用太完整，一句话、一个场景都可以。别怕说得重，稿子还没有发出去。',
  '这本书已经写到十一万字，前面不太想大动。如果只能改一个地方，你会改哪里？',
  '查过一些资料，也重读了几本喜欢的书，发现他们都绕过去了。也许绕过去就是答案，但我想知道是怎么绕的。',
  '朋友读完说“还行”，我最怕的就是这两个字。',
]

/**
 * Ids of the posts by users 1 and 2. In some posts, user 1 offers a bounty. If you change these posts, also change
 * `frozen` in `service/money/seed/money.ts`: it is the sum of user 1's unpaid bounties.
 */
const ownPosts = { 1: [2, 5, 14, 23, 32, 41, 50, 59], 2: [8, 21, 46] }

function authorAt(index: number, isAnswered: boolean) {
  const [user] = Object.entries(ownPosts).find(([, ids]) => ids.includes(index + 1)) ?? []
  return user ? Number(user) : writerOf(isAnswered ? index + 9 : index).id
}

/**
 * What the platform tells a user who has asked for help, for example why it has chosen an answer as the best one. The
 * keys are the states of the request for help.
 */
const decisionNotes: Partial<Record<HelpState, string>> = {
  proposed: '回答具体，也照顾到了原稿的语气，拟选为最佳。',
  disputed: '已收到异议，平台会重读全部回答，三日内给出结果。',
  closed: '征答期内没有合适的回答，求助已关闭。',
}

function termsOf(state: string, gross: string, index: number): HelpTerms {
  const isRefund = state === 'refund'
  const helpState = (isRefund ? 'proposed' : state) as HelpState
  return {
    state: helpState,
    gross: +gross,
    fee_bps: 1000,
    response_deadline: daysAgo(helpState === 'open' ? -2 - (index % 5) : 1 + (index % 4)),
    challenge_deadline: helpState === 'proposed' ? daysAgo(-2) : '',
    decision_note: isRefund
      ? '现有回答都没有回应求助里的问题，平台拟退回赏金。'
      : (decisionNotes[helpState] ?? ''),
    proposed_reply: 0,
    is_refund: isRefund,
  }
}

/** Creates enough topics and requests for help to fill six pages of their list, the newest first. */
export const seedPosts = () =>
  lines.map(([title, category, text, state, gross], index): PostRow => {
    const isHelp = category === '求助'
    const isAnswered = text.startsWith('*')
    const background = backgrounds[index % backgrounds.length]
    return {
      id: index + 1,
      kind: isHelp ? 'help' : 'discussion',
      title,
      category,
      body: isAnswered ? background : `${text}\n\n${background}`,
      author_id: authorAt(index, isAnswered),
      created_at: hoursAgo(index * 7 + 1),
      pictures: index % 6 === 3 ? [picture(480, 360, title, 'landscape')] : [],
      answer_id: isAnswered ? 500 + index : 0,
      reply_count: isHelp ? 3 + ((index * 5) % 11) : (142 + index * 37) % (index < 34 ? 151 : 23),
      like_count: (index * 29 + 17) % 260,
      favorite_count: (index * 11) % 60,
      ...(isHelp && { help: termsOf(state, gross, index) }),
    }
  })

/**
 * Answers to topics (posts for discussion), by answer id. The feeds show such an answer instead of the topic's own
 * text.
 */
export const featuredAnswers = new Map(
  lines.flatMap(([, , text], index) =>
    text.startsWith('*')
      ? [[500 + index, { text: text.slice(1), user_id: writerOf(index).id }] as const]
      : [],
  ),
)
