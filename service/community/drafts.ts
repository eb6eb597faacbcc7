/*
 * Turns drafts into stored posts and answers. Each draft passes its checks before a row is added,
 * and its pictures are kept shortly before that. For a help request with a bounty, the coins are
 * frozen once the post exists. The preview uses the same choice of template but stores nothing.
 */
import { Refusal, type Call } from '../core/call.ts'
import { addRow } from '../core/rows.ts'
import { timeText } from '../core/times.ts'
import { keepPicture, pictureIn } from '../core/uploads.ts'
import { changeChirps, chirpsOf } from '../money/money.ts'
import { templateFor } from './posts.ts'
import { checkRestriction } from './restrictions.ts'
import type { HelpTerms, PostRow } from './rows.ts'
import { addReply, textWithin } from './talk.ts'

/**
 * Returns the draft of a new post. If pictures are uploaded with it, the body is a form and holds the draft as JSON.
 */
function draftIn({ body }: Call): Record<string, any> {
  if (typeof body.draft !== 'string') return body
  try {
    // The JSON text `null` is valid but has no fields, so it counts as an empty draft.
    return JSON.parse(body.draft) ?? {}
  } catch {
    throw new Refusal('内容格式不正确')
  }
}

async function picturesIn({ store, body }: Call) {
  const files: unknown[] = body['images[]'] ?? []
  if (files.length > 9) throw new Refusal('最多可添加 9 张图片')
  // All files are read before the first is kept. If one of them is refused, none is stored.
  const pictures = await Promise.all(files.map(pictureIn))
  return pictures.map(({ type, bytes }) => keepPicture(store, type, bytes))
}

/**
 * A new kind of post needs an entry here, or `createPost` refuses it.
 */
const limits: Record<PostRow['kind'], [title: number, body: number]> = {
  manuscript: [100, 20_000],
  discussion: [30, 20_000],
  help: [100, 6000],
}

export async function createPost(call: Call) {
  const { store, user } = call
  const draft = draftIn(call)
  const kind = draft.kind as PostRow['kind']
  if (!limits[kind]) throw new Refusal('不支持的内容类型')
  checkRestriction(call, 'publish')
  const [titleLimit, bodyLimit] = limits[kind]
  const title = textWithin(draft.title, titleLimit, '标题')
  const body = textWithin(draft.body, bodyLimit, '正文')
  const help = kind === 'help' ? helpTermsIn(call, draft) : undefined
  const pictures = await picturesIn(call)
  const { id } = addRow<PostRow>(store.posts, {
    kind,
    title,
    category: { manuscript: '全民编辑', discussion: '写作讨论', help: '求助' }[kind],
    body,
    author_id: user.id,
    created_at: timeText(),
    pictures,
    answer_id: 0,
    reply_count: 0,
    like_count: 0,
    favorite_count: 0,
    ...(help && { help }),
    ...(kind === 'manuscript' && {
      judged: {
        editor_note: String(draft.editor_note ?? '').trim(),
        votes: { 1: 0, '-1': 0 },
        gift_points: { 1: 0, '-1': 0 },
      },
    }),
  })
  // The bounty stays with the asker as frozen coins until `updateHelpState` pays or returns it. A
  // bounty of 15 changes available by -15 and frozen by +15. A free request moves nothing.
  if (help?.gross)
    changeChirps(store, user, `发布悬赏「${title}」，悬赏金冻结`, {
      available: -help.gross,
      frozen: help.gross,
    })
  return { id }
}

function helpTermsIn(
  { store, user }: Call,
  { coins, fee_bps, response_deadline }: Record<string, any>,
): HelpTerms {
  // Missing or unreadable coins count as 0, which makes the request free.
  const gross = Number(coins) || 0
  // Brings the input into the format of the stored times, which are compared as text:
  // `2999-01-01T00:00` becomes `2999-01-01 00:00:00`.
  const deadline = `${String(response_deadline ?? '').replace('T', ' ')}:00`
  if (!Number.isInteger(gross) || gross < 0 || gross > 100_000)
    throw new Refusal('赏金需为 0 到 100000 的整数')
  if (!(deadline > timeText())) throw new Refusal('请选择晚于当前时间的征答截止时间')
  if (gross && Number(fee_bps) !== store.helpFee)
    throw new Refusal('平台抽成比例已更新，请核对后重新提交', 409)
  if (gross > chirpsOf(store, user).available) throw new Refusal('啾币余额不足')
  // The fee is copied into the terms, and the payment uses this copy. A later change of
  // `store.helpFee` does not affect requests that are already published.
  return {
    state: 'open',
    gross,
    fee_bps: store.helpFee,
    response_deadline: deadline,
    challenge_deadline: '',
    decision_note: '',
    proposed_reply: 0,
    is_refund: false,
  }
}

export async function createAnswer(call: Call) {
  const { post_id, text } = draftIn(call)
  const post = call.store.posts[post_id]
  if (post?.kind !== 'discussion') throw new Refusal('话题不存在或已删除', 404)
  checkRestriction(call, 'publish')
  const pictures = await picturesIn(call)
  // An answer may consist of pictures alone. Without pictures, the text has to pass `textWithin`.
  const body = pictures.length && !String(text ?? '').trim() ? '' : textWithin(text, 20_000, '回答')
  // Counted only after the checks above, so a refused answer does not raise the number.
  post.reply_count++
  return { answer_id: addReply(call, post, { body, pictures }).id }
}

/**
 * The text is cut by code points, so no surrogate pair is split. A missing `image_count` becomes
 * NaN, for which `templateFor` returns `journal`.
 */
export const previewOf = ({ body: { title, body, image_count } }: Call) => ({
  template: templateFor(Number(image_count)),
  title: String(title ?? ''),
  text: [...String(body ?? '')].slice(0, 140).join(''),
})
