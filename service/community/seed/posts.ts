import { picture } from '../../core/pictures.ts'
import { tableOf } from '../../core/rows.ts'
import { hoursAgo } from '../../core/times.ts'
import { writerOf } from '../../users/seed/users.ts'
import type { PostRow } from '../rows.ts'

/** Title, category and how it begins; 求助 asks for help, a star stands before an answer to the topic. */
const posts = `
  你们会为配角单独写小传吗？|写作讨论|写到第三卷，发现读者最喜欢的是只出场两次的船工。
  卡在第十二章，主角该不该回头|求助|他已经上了船，可是码头上有人喊他的名字。
  龙这个意象，还能写出新意吗？|写作讨论|*把它写成天气。没有人见过它，但每个人出门前都会抬头看一眼。
  日更三个月，我学会了提前收工|经验分享|停在一句话的中间，第二天坐下就能接着写。
  大纲写得越细，越不想动笔怎么办|写作讨论|*把结局留白，给自己一个翻下一页的理由。
  求一个古代船运的靠谱参考|求助|想写漕运，又怕把吃水和载重写错。
  第一人称写群像，视角怎么切|写作讨论|试过每章换人，读者说像在换频道。
  被退稿七次之后，我改了开头三百字|经验分享|删掉天气，删掉梦，留下一把丢失的钥匙。
  反派的名字是不是应该好听一点|写作讨论|*名字好听，读者才会在他倒下时停一停。
  大家怎么记录突然冒出来的句子|写作讨论|我写在外卖小票背面，已经攒了一抽屉。
  感情线总被说太快，求看看节奏|求助|第五章牵手，第六章吵架，第七章一起逃命。
  写完一本书是什么感觉|经验分享|像送走住了一年的客人，屋里忽然很安静。
  战斗场面写成流水账了|求助|你一拳我一脚，自己读着都困。
  有没有适合写雨夜的背景音|写作讨论|最好没有雷，雷一响我就想写凶案。
  怎么让读者记住一座虚构的城|经验分享|给它一种气味，一条近路，一个大家都绕着走的地方。
  主角太聪明，作者跟不上|写作讨论|*让他聪明在一件事上，其余的地方笨一点。
  短篇结尾要不要把话说满|写作讨论|我总忍不住替人物多解释一句。
  龙女和守塔人的关系，这样转折合理吗|求助|她救过他一次，他却一直以为那是风。
  三十岁才开始写小说，晚不晚|写作讨论|*你写的每一页，都比没写的那一页早。
  对话里的方言，用到几分合适|写作讨论|全用怕看不懂，不用又没了味道。
  我把废稿做成了一个角色|经验分享|他知道自己被删过三次，所以格外惜命。
  多线叙事的时间表怎么排|求助|三条线汇合的那天，有人还在路上。
  开书前你会先写结局吗|写作讨论|先写最后一句，再想怎么走到那里。
  人物口头禅会不会很出戏|写作讨论|*出现三次是性格，出现三十次是故障。
  如何写好一场沉默的晚饭|经验分享|写筷子，写汤凉了，写谁先放下碗。
  修仙文的经济体系求捋一捋|求助|灵石到底会不会通货膨胀？
  写悬疑要不要先告诉读者凶手|写作讨论|知道是谁，反而更想知道为什么。
  睡前灵感很多，早上全忘了|写作讨论|枕边放支笔，字丑一点没关系。
  给笔下的世界画地图有用吗|经验分享|画完才发现，主角昨天翻过的山今天不见了。
  朋友说我的女主像男主换了名字|求助|想听听大家怎么写出她自己的欲望。
  一本书可以没有反派吗|写作讨论|*可以，但要有一个谁也绕不过去的冬天。
  十万字以后还要不要改设定|写作讨论|改，就得从第一章开始还债。
  怎么给章节起名|经验分享|取这一章里最小的一件东西。
  写不出吵架的戏，因为我不吵架|求助|他们总是说两句就互相道歉了。`

/** Three pages, the newest first. */
export const seedPosts = () =>
  tableOf(
    posts
      .trim()
      .split('\n')
      .map((line, index): PostRow => {
        const [title, category, text] = line.trim().split('|')
        const isHelp = category === '求助'
        const isAnswer = text.startsWith('*')
        const replies = isHelp ? 3 + ((index * 5) % 11) : (142 + index * 37) % 151
        const { id, username, avatar } = writerOf(index)
        return {
          id: index + 1,
          answer_id: isAnswer ? 500 + index : 0,
          kind: isHelp ? 'help' : 'discussion',
          title,
          category,
          excerpt: text.replace('*', ''),
          author: username,
          author_id: id,
          author_avatar: avatar ?? '',
          image_url: index % 6 === 3 ? picture(480, 360, title, 'landscape') : '',
          created_at: hoursAgo(index * 7 + 1),
          reply_count: replies,
          answer_count: replies,
          like_count: (index * 29 + 17) % 260,
          favorite_count: (index * 11) % 60,
          help_bounty: isHelp ? 20 * (1 + (index % 5)) : 0,
        }
      }),
  )
