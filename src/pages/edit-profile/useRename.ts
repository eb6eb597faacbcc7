import { ref } from 'vue'
import { api } from '@/api'
import { isUnanswered } from '@/api/answers'
import type { ApiReply } from '@/api/records/reply'
import type { RenamePrice } from '@/api/records/user'
import { accepted, recordIn } from '@/api/replies'

/**
 * Gives the user another name. One that got no answer may stand all the same, and may have used up the free change: what
 * the user is called and what the next change costs are known again before another name is sent.
 */
export function useRename(onFound: (username: string) => void) {
  /** Until the service has answered, the rule for everybody is shown. */
  const price = ref<RenamePrice>({ isFirstChange: true })
  let unanswered = ''

  async function loadPrice() {
    const reply = await api.getUsernameChangeStatus().catch(() => null)
    const isKnown = accepted(reply) && Boolean(reply?.data)
    if (isKnown) price.value = recordIn(reply?.data)
    return isKnown
  }

  /** What there is to say about the name without an answer; undefined when it was not taken, and `name` can be sent. */
  async function findOut(name: string): Promise<ApiReply | undefined> {
    const [user, isPriced] = await Promise.all([api.getUserInfo().catch(() => null), loadPrice()])
    if (!accepted(user) || !isPriced)
      return { title: '结果尚未确认', msg: '暂时无法确认上次修改的结果，请稍后再试' }
    const { username } = recordIn(user?.data)
    const isTaken = username === unanswered
    unanswered = ''
    if (!isTaken) return undefined
    if (username === name) return { code: 200 }
    onFound(username)
    return { title: '上次修改已生效', msg: `您现在的用户名是“${username}”，请核对费用后再修改` }
  }

  /** Resolves with the answer, or with what took its place. */
  async function rename(name: string): Promise<ApiReply> {
    const found = unanswered && (await findOut(name))
    if (found) return found
    const reply = await api.updateUsername(name).catch((failure) => failure)
    if (accepted(reply)) price.value = { ...price.value, isFirstChange: false }
    if (!isUnanswered(reply)) return reply
    unanswered = name
    return (await findOut(name)) ?? { msg: '网络中断，用户名没有修改，请重试' }
  }

  return { price, loadPrice, rename }
}
