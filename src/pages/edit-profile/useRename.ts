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

/** `appliedName` is the username from an earlier change that has taken effect although its reply was lost. */
type RenameReply = ApiReply<{ need_buy?: boolean | number; appliedName?: string }>

const retryQuestion = {
  title: '仍要修改用户名？',
  content: '上次修改没有收到答复，可能稍后生效，也可能已经扣费。再次修改会另外扣费。',
  confirmText: '仍要修改',
}
const lostReplyNotice = {
  title: '结果尚未确认',
  msg: '没有收到答复，新用户名可能稍后生效，费用也可能已经扣除。请稍后核对，再决定是否重试。',
}
const resultUnknownError = { title: lostReplyNotice.title, message: '暂时无法确认上次修改的结果，请稍后再试' }
const priceUnknownNotice = { title: '费用尚未确认', msg: '暂时无法确认修改费用，用户名没有修改，请稍后再试' }
const priceChangedNotice = { title: '费用已变化', msg: '用户名没有修改，请核对费用后再试' }

/**
 * Changes the username. The first change is free, and each later one costs credits.
 *
 * The price is loaded again before each change, because an earlier change whose reply was lost may have used up the
 * free one. If the price is no longer the one that the user has seen, nothing is sent.
 */
export function useRename(currentName: () => string, onEarlierChange: (username: string) => void) {
  /** Until the price has been loaded, the dialog explains the general rule: the first change is free. */
  const priceInfo = ref<RenamePrice>({ isFirstChange: true })
  const isNameInReview = ref(false)

  async function loadPrice() {
    const reply = await api.getRenamePrice().catch(() => null)
    const isLoaded = isSuccess(reply) && Boolean(reply?.data)
    if (isLoaded) priceInfo.value = recordOrEmpty(reply?.data)
    return isLoaded
  }

  /**
   * Finds out whether an earlier change, whose reply was lost, has taken effect. `previousName` is the username from
   * before that change. Returns undefined if the user still has this name.
   */
  async function findResult(previousName: string): Promise<RenameReply | undefined> {
    const user = userIn(await api.getUserInfo().catch(() => null))
    if (!user) throw createApiError(resultUnknownError)
    return user.username === previousName ? undefined : { code: 200, data: { appliedName: user.username } }
  }

  async function send(name: string, paidRequest: PaidRequest): Promise<RenameReply> {
    // The user may have changed the name on another device. The service would charge them for it a second time.
    if (name === currentName()) return { code: 200, msg: '这已经是您现在的用户名' }
    const isFree = Boolean(priceInfo.value.isFirstChange)
    if (!(await loadPrice())) return priceUnknownNotice
    if (Boolean(priceInfo.value.isFirstChange) !== isFree) return priceChangedNotice
    paidRequest.markSent()
    isNameInReview.value = true
    return api.updateUsername(name).finally(() => (isNameInReview.value = false))
  }

  /**
   * Resolves with the reply of the service, or with a notice for the user, for example if the price has changed.
   * After a lost reply, the next attempt first asks whether to send the change again. Resolves with undefined if the
   * user declines.
   */
  async function rename(name: string): Promise<RenameReply | undefined> {
    const request = sendPaidRequest({
      kind: 'username',
      subject: 'own',
      retryQuestion,
      isWanted: () => true,
      snapshot: currentName,
      findResult,
      send: (paidRequest) => send(name, paidRequest),
    })
    const reply = await outcomeOf(request)
    if (reply.message === cancelledText) return undefined
    if (reply.message === maybeChargedText) return lostReplyNotice
    if (!isSuccess(reply)) return reply
    void loadPrice()
    const { appliedName = name } = recordOrEmpty(reply.data)
    if (appliedName === name) return reply
    onEarlierChange(appliedName)
    return { title: '上次修改已生效', msg: `您现在的用户名是“${appliedName}”，请核对费用后再修改` }
  }

  return { priceInfo, loadPrice, isNameInReview, rename }
}
