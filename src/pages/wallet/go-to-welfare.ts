import { switchTab } from '@/platform/pages'
import { removeStorage, setStorage } from '@/platform/storage'

/**
 * Opens the welfare tab, where users buy packages. To open it with the 啾币 packages or with a chosen coupon, pass the
 * storage key that the tab reads when it opens, and its value.
 */
export async function goToWelfare(key?: 'pending_vip_package_type' | 'pending_coupon_id', value?: unknown) {
  try {
    if (key && value) setStorage(key, value)
  } catch {
    // The device's storage is full. The tab opens all the same, but without the 啾币 packages or the coupon.
  }
  await switchTab('/pages/vip/vip').catch(() => key && removeStorage(key))
}
