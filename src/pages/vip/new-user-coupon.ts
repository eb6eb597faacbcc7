import { api } from '@/api'
import { isSuccess, recordOrEmpty } from '@/api/replies'
import { showToast } from '@/platform/dialogs'

/** Once for every new user. True when it was given just now. */
export async function claimNewUserCoupon(): Promise<boolean> {
  const reply = await api.claimFirstCoupon().catch(() => null)
  const isNew = isSuccess(reply) && Boolean(recordOrEmpty(reply?.data).coupon)
  if (isNew) showToast('已领取新用户8折券')
  return isNew
}
