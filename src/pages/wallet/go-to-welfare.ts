import { switchTab } from '@/platform/pages'
import { removeStorage, setStorage } from '@/platform/storage'

/**
 * Opens the welfare tab, where users buy packages. `key` and `value` say what the user wants there, such as the
 * coupon to use. They are stored on the device until the tab has read them.
 */
export async function goToWelfare(key?: 'pending_vip_package_type' | 'pending_coupon_id', value?: unknown) {
  try {
    if (key && value) setStorage(key, value)
  } catch {
    // If the device's storage is full, the tab opens all the same, but does not show what the user wants there.
  }
  await switchTab('/pages/vip/vip').catch(() => key && removeStorage(key))
}
