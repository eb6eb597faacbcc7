import { picture } from '../../core/pictures.ts'
import { tableOf } from '../../core/rows.ts'
import { timeText } from '../../core/times.ts'
import { writerOf } from '../../users/seed/users.ts'
import type { PostRow, ReplyRow } from '../rows.ts'
import { featuredAnswers } from './posts.ts'

const linesOf = (text: string) =>
  text
    .trim()
    .split('\n')
    .map((line) => line.trim())

/** Each answer to a topic consists of a line from this list and one from `habits`. */
const views = linesOf(`
  我以前也这样，后来发现问题不在这一处，而在它前面的三页。
  先分清是自己写不动，还是人物走不动。这两件事的解法完全相反。
  我的办法很笨：抄一遍。抄到手累的地方，就是多出来的地方。
  读者其实比我们有耐心，他们受不了的是被提醒要有耐心。
  这个问题我问过编辑，她只回了一句：你自己信吗？
  写第一本的时候非常在意，写第三本的时候才知道该在意什么。
  可以试着把它交给最不重要的那个人物来说。
  我会先写一个错的版本，错得很大声那种，然后正确的自己就来了。
  看是给谁看的。给自己看，怎么都行；给别人看，留一扇门。
  别在晚上决定，晚上写的每一句都像真理。
  我是反对的，但是我写的时候每次都这么干。
  拿一本十年前读过的书，翻到你还记得的那一页，看它为什么没有忘。
  它不是技巧，是胆量。技巧是后来为了显得不那么大胆才补上的。
  先让它难看着。难看的东西才知道自己要长成什么样。
  我觉得要看体裁，短的靠留白，长的靠习惯。
  把这一段念给不写东西的人听，看他在哪里伸手去拿水杯。`)
const habits = linesOf(`
  现在我每写完一章，就空出一行，写下这一章谁变了。没有人变，就重写。
  我会删掉第一段，再删掉最后一段，中间的往往已经够了。
  我抽屉里有一张单子，写着不许再用的二十个词，每本书换一次。
  写到卡住就去洗碗，水声比音乐管用。
  给人物一件小东西拿在手里，手有事做，嘴就不会乱说。
  留三天不看，第四天用别人的眼睛看。
  把时间写在页边，几点钟、什么光，剩下的自己会对上。
  我会问：如果这一页被撕掉，谁会发现？
  先写这场戏之后的那一场，再回头，就知道要带什么过去。
  每次只改一件事，改完念一遍，别让它们一起动。
  和一位写作的朋友换稿，我们约好只许画线，不许写评语。
  给自己定个小目标，三百字，写完就可以去睡。
  把最得意的那句挪到别处，看看这里还站不站得住。`)

/** The texts of answers to requests for help. Each answer is one of these lines. */
const advice = linesOf(`
  我会把这场戏挪到天亮以前，人困的时候说的话最真，也最省字。
  先别急着补情节，给他一个必须在今天做完的小事，剩下的会跟着走。
  可以去翻地方志里的“杂记”，比正文有用，里面连一碗面多少钱都写着。
  把这一章的视角换成旁边那个端茶的人，你会发现有一半的话不用说了。
  问题可能在上一章的结尾：那里已经把答案说出来了，所以这里没有力气。
  我写过类似的，最后是靠一次误会过去的。误会不要大，大了就假。
  让他做一个错误的决定，而且是为了一个好理由。
  先写结果，再写原因。读者会自己往回找，你只要在路上放两块石头。
  我问了做这一行的叔叔，他说真正的忙是没有声音的，乱喊的都是新手。
  删掉所有“忽然”，再读一遍，真正突然的地方就露出来了。
  给两个人之间放一张桌子、一碗汤，或者一个不肯走的客人。
  你已经写出来了呀，就在求助的最后一句里。把它放进正文试试。
  试试让时间快一点：三句话过一个冬天，然后停在门口。
  不用解释，让另一个人物误解他，读者自然会站到他这边。`)

const comments = linesOf(`
  这一句我抄下来了。
  同意前半句，后半句我还想再想想。
  试了一个晚上，真的顺了很多。
  请问这个办法写短篇也行吗？
  我正好相反，不过读完有点动摇。
  能不能举个例子？哪怕很短的。
  原来不止我一个人这样。
  说得轻巧，做起来要命。
  谢谢，今晚就改。
  这让我想起一位老编辑说过的话。`)

const manuscriptComments = linesOf(`
  第二段那个动作很准，比后面的形容都好。
  我想知道他后来有没有回去。
  节奏稳，就是名字出现得太密，可以省几个。
  读到一半去倒了杯水，回来又从头读了一遍。
  结尾收得太快，再给一口气的时间。
  如果删掉第一句，会不会更好？
  有旧书的味道，但不是旧书里的人。
  对话像真的在说话，难得。
  我投了重写，因为它值得写得更好。
  这个开头换我来写，会写坏。
  中间那一段景有点长，人物等着呢。`)

/**
 * Replies with a fixed text, by id. A notification for user 1 quotes reply 12, so that reply must have the quoted
 * text.
 */
const quotedAnswers: Record<number, string> = { 12: '让他回头，但只看见空的码头。这样两边都不辜负。' }

/**
 * Creates all answers and comments. If the best answer to a request for help is already chosen, its id is stored in
 * the request.
 */
export function seedReplies(posts: PostRow[]) {
  const rows: ReplyRow[] = []
  let id = 10

  function add(
    post: PostRow,
    values: Partial<ReplyRow> & Pick<ReplyRow, 'user_id' | 'body'>,
    ageRatio: number,
  ) {
    const postAgeMs = Date.now() - Date.parse(`${post.created_at.replace(' ', 'T')}+08:00`)
    const row: ReplyRow = {
      id: ++id,
      post_id: post.id,
      answer_id: 0,
      parent_id: 0,
      created_at: timeText(Date.now() - postAgeMs * ageRatio),
      pictures: [],
      reply_count: 0,
      like_count: 0,
      favorite_count: 0,
      ...values,
    }
    rows.push(row)
    return row
  }

  /**
   * Returns the author of a reply, who is never the author of the post. User 1 has a reply below almost every post of
   * others, user 2 below a few.
   */
  function commenterAt(post: PostRow, turn: number) {
    if (turn === post.id % 3 && post.author_id !== 1) return 1
    if (turn === 3 && post.id % 5 === 0 && post.author_id !== 2) return 2
    const { id: other } = writerOf(post.id * 5 + turn * 3)
    return other === post.author_id ? writerOf(post.id * 5 + turn * 3 + 1).id : other
  }

  /** Adds comments below an answer. The author of the post, the author of the answer and other users take turns. */
  function addComments(post: PostRow, reply: ReplyRow, count: number, answer_id: number) {
    let parent = reply
    for (let turn = 0; turn < count; turn++) {
      const user_id = turn % 3 === 1 ? reply.user_id : turn % 3 ? commenterAt(post, turn) : post.author_id
      const body = comments[(reply.id + turn * 3) % comments.length]
      const isNew = turn % 4 === 3
      const parent_id = isNew ? reply.id : parent.id
      parent = add(post, { parent_id, answer_id, user_id, body }, 0.5 / (turn + 2))
    }
    reply.reply_count = count
  }

  function answersTo(post: PostRow, textAt: (turn: number) => string) {
    return Array.from({ length: post.reply_count }, (_, turn) =>
      add(
        post,
        {
          user_id: commenterAt(post, turn),
          body: quotedAnswers[id + 1] ?? textAt(turn),
          pictures:
            turn === 2 && post.id % 4 === 0 ? [picture(1200, 900, `${post.title}答`, 'landscape')] : [],
          like_count: (post.id * 13 + turn * turn * 7) % 90,
          favorite_count: (post.id + turn * 5) % 20,
        },
        1 - (turn + 1) / (post.reply_count + 1),
      ),
    )
  }

  for (const post of posts.filter(({ kind }) => kind === 'help')) {
    const answers = answersTo(post, (turn) => advice[(post.id * 3 + turn) % advice.length])
    addComments(post, answers[1], post.id % 4, 0)
    const { state, is_refund } = post.help!
    if (['proposed', 'disputed', 'paid'].includes(state) && !is_refund)
      post.help!.proposed_reply = answers[1].id
  }

  id = 1000
  for (const post of posts.filter(({ kind }) => kind === 'discussion')) {
    const answers = answersTo(post, (turn) => {
      const said = [views[(post.id + turn) % views.length], habits[(post.id * 2 + turn) % habits.length]]
      return (turn % 2 ? said.reverse() : said).join('\n\n')
    })
    const shown = featuredAnswers.get(post.answer_id)
    if (shown)
      Object.assign(answers[0], {
        id: post.answer_id,
        user_id: shown.user_id,
        body: `${shown.text}\n\n${habits[post.id % habits.length]}`,
        like_count: post.like_count,
        favorite_count: post.favorite_count,
      })
    for (const [turn, answer] of answers.slice(0, 4).entries())
      addComments(post, answer, turn ? (post.id + turn) % 4 : 5 + (post.id % 6), answer.id)
  }

  for (const post of posts.filter(({ kind }) => kind === 'manuscript')) {
    for (let turn = 0, previousId = 0; turn < post.reply_count; turn++) {
      const parent_id = turn % 3 === 2 ? previousId : 0
      const body = parent_id
        ? comments[(post.id + turn) % comments.length]
        : manuscriptComments[(post.id * 3 + turn) % manuscriptComments.length]
      previousId = add(post, { parent_id, user_id: commenterAt(post, turn), body }, 1 - (turn + 1) / 14).id
    }
  }
  return tableOf(rows)
}
