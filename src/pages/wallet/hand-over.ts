import { switchTab } from '@/platform/pages'
import { removeStorage, setStorage } from '@/platform/storage'

/** Opens the welfare tab, which reads and removes what is left for it here. */
export async function goToWelfare(key?: 'pending_vip_package_type' | 'pending_coupon_id', value?: unknown) {
  try {
    if (key && value) setStorage(key, value)
  } catch {
    // On a full device the tab opens as always.
  }
  await switchTab('/pages/vip/vip').catch(() => key && removeStorage(key))
}
