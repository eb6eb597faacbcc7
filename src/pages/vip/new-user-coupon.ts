import { api } from '@/api'
import { accepted, recordIn } from '@/api/replies'
import { showToast } from '@/platform/dialogs'

/** Once for every new user. True when it was given just now. */
export async function claimNewUserCoupon(): Promise<boolean> {
  const reply = await api.claimFirstCoupon().catch(() => null)
  const isNew = accepted(reply) && Boolean(recordIn(reply?.data).coupon)
  if (isNew) showToast('已领取新用户8折券')
  return isNew
}
