import { switchTab } from '@/platform/pages'
import { removeStorage, setStorage } from '@/platform/storage'

/**
 * Opens the tab 福利中心, where users buy packages. `key` and `value` are stored for this tab. They tell it to show the
 * packages of 啾币 (coins for gifts), or to use the coupon that the user has chosen.
 */
export async function openVipTab(key?: 'pending_vip_package_type' | 'pending_coupon_id', value?: unknown) {
  try {
    if (key && value) setStorage(key, value)
  } catch {
    // The device is full, so `value` was not stored and the tab will not find it. Open the tab all the same.
  }
  await switchTab('/pages/vip/vip').catch(() => key && removeStorage(key))
}
