import { ref } from 'vue'
import { api } from '@/api'
import { outcomeOf } from '@/api/outcomes'
import { cancelledText, maybeChargedText } from '@/api/failure-keywords'
import type { ApiReply } from '@/api/records/reply'
import type { RenamePrice } from '@/api/records/user'
import { isSuccess, recordOrEmpty } from '@/api/replies'
import { createApiError } from '@/api/request-client'
import { sendPaidRequest } from '@/composables/send-paid-request'
import type { PaidRequest } from '@/composables/create-paid-request'
import { userIn } from '@/shell/session'

/** `found` is the name that the last change has brought. */
type Renamed = ApiReply<{ need_buy?: boolean | number; found?: string }>

const retryQuestion = {
  title: '仍要修改用户名？',
  content: '上次修改没有收到答复，可能稍后生效，也可能已经扣费。再次修改会另外扣费。',
  confirmText: '仍要修改',
}
const lost = {
  title: '结果尚未确认',
  msg: '没有收到答复，新用户名可能稍后生效，费用也可能已经扣除。请稍后核对，再决定是否重试。',
}
const unknown = { title: lost.title, message: '暂时无法确认上次修改的结果，请稍后再试' }
const unpriced = { title: '费用尚未确认', msg: '暂时无法确认修改费用，用户名没有修改，请稍后再试' }
const repriced = { title: '费用已变化', msg: '用户名没有修改，请核对费用后再试' }

/** Gives the user another name, for the price that was shown: one that got no answer may use up the free change late. */
export function useRename(ownName: () => string, onFound: (username: string) => void) {
  /** Until the service has answered, the rule for everybody is shown. */
  const price = ref<RenamePrice>({ isFirstChange: true })
  const reviewing = ref(false)

  async function loadPrice() {
    const reply = await api.getUsernameChangeStatus().catch(() => null)
    const isKnown = isSuccess(reply) && Boolean(reply?.data)
    if (isKnown) price.value = recordOrEmpty(reply?.data)
    return isKnown
  }

  /** What has come of the last name without an answer, which took the place of another. */
  async function findResult(former: string): Promise<Renamed | undefined> {
    const user = userIn(await api.getUserInfo().catch(() => null))
    if (!user) throw createApiError(unknown)
    return user.username === former ? undefined : { code: 200, data: { found: user.username } }
  }

  async function send(name: string, paidRequest: PaidRequest): Promise<Renamed> {
    const isFree = Boolean(price.value.isFirstChange)
    if (!(await loadPrice())) return unpriced
    if (Boolean(price.value.isFirstChange) !== isFree) return repriced
    paidRequest.markSent()
    reviewing.value = true
    return api.updateUsername(name).finally(() => (reviewing.value = false))
  }

  /** Resolves with the answer, or with what took its place; with nothing for whoever would rather wait. */
  async function rename(name: string): Promise<Renamed | undefined> {
    const asked = sendPaidRequest({
      kind: 'username',
      subject: 'own',
      retryQuestion,
      isWanted: () => true,
      snapshot: ownName,
      findResult,
      send: (paidRequest) => send(name, paidRequest),
    })
    const reply = await outcomeOf(asked)
    if (reply.message === cancelledText) return undefined
    if (reply.message === maybeChargedText) return lost
    if (!isSuccess(reply)) return reply
    void loadPrice()
    const { found = name } = recordOrEmpty(reply.data)
    if (found === name) return reply
    onFound(found)
    return { title: '上次修改已生效', msg: `您现在的用户名是“${found}”，请核对费用后再修改` }
  }

  return { price, loadPrice, reviewing, rename }
}
