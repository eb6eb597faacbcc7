import { api } from '@/api'
import { isSuccess, recordOrEmpty } from '@/api/replies'
import { showToast } from '@/platform/dialogs'

/** Claims the coupon that every new user gets once. Returns true if the service has given it to the user just now. */
export async function claimNewUserCoupon(): Promise<boolean> {
  const reply = await api.claimFirstCoupon().catch(() => null)
  const isNew = isSuccess(reply) && Boolean(recordOrEmpty(reply?.data).coupon)
  if (isNew) showToast('已领取新用户8折券')
  return isNew
}
