import { switchTab } from '@/platform/pages'
import { removeStorage, setStorage } from '@/platform/storage'

/**
 * Opens the welfare tab, where users buy packages. `key` and `value` are stored for this tab. They tell it to show
 * the packages of 啾币 (coins for gifts), or to use the coupon that the user has chosen.
 */
export async function goToWelfare(key?: 'pending_vip_package_type' | 'pending_coupon_id', value?: unknown) {
  try {
    if (key && value) setStorage(key, value)
  } catch {
    // The device's storage is full, so `value` does not reach the tab. The tab opens all the same.
  }
  await switchTab('/pages/vip/vip').catch(() => key && removeStorage(key))
}
