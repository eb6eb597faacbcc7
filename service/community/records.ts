import { Refusal, type OpenCall } from '../core/call.ts'
import { hoursAgo } from '../core/times.ts'
import type { PostRow } from './rows.ts'

const answers = [
  '我也是这样，后来干脆让它灭了。',
  '先写最后一句，再想怎么走到那里。',
  '试过，读者说终于听见主角自己说话了。',
  '删掉天气，留下那把钥匙。',
]

/** Every which post of the community a user has commented on, liked or kept. */
const steps: Record<string, number> = { comments: 1, like: 2, favorite: 3 }

export function communityRecordsOf({ user }: OpenCall, posts: PostRow[], mine: string) {
  if (!user) throw new Refusal('请先登录', 401)
  return posts
    .filter((_, index) => index % (steps[mine] ?? 1) === 0)
    .map((post, index) => ({
      ...post,
      activity_id: index + 1,
      activity_at: hoursAgo(index * 19 + 0.2),
      ...(mine === 'comments' && {
        reply_id: 900 + index,
        activity_excerpt: answers[index % answers.length],
      }),
    }))
}
