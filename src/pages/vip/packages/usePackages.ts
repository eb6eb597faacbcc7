import { useDebounceFn, useIntervalFn } from '@vueuse/core'
import { computed, reactive, ref } from 'vue'
import { api } from '@/api'
import type { OrderType, UserCoupon } from '@/api/records/coupon'
import type { GoodsType, WelfarePackage } from '@/api/records/order'
import type { ApiReply, Id } from '@/api/records/reply'
import { isSameId, listOrEmpty } from '@/api/replies'
import { couponsIn, getCoupons } from '@/components/payment/coupons'
import { usePagedList } from '@/composables/usePagedList'
import { showToast } from '@/platform/dialogs'
import { onHide, usePage } from '@/platform/page-hooks'
import { isAppVisible } from '@/platform/pages'
import { hasLoginToken } from '@/shell/login-gates'

/** The title of each tab. `word` stands for 字包 (credits for AI), `chirp` for 啾币 (coins for gifts). */
export const packageTabs: Record<GoodsType, string> = {
  combined: '联合套餐',
  word: '增购字包',
  vip: '订阅会员',
  chirp: '啾币充值',
}
const tapDelayMs = 150

const packageList = (load: () => Promise<ApiReply>) =>
  reactive(usePagedList<WelfarePackage>(load, { pageSize: Infinity }))

const coinPackagesIn = (data: unknown) =>
  listOrEmpty<WelfarePackage>(data).map((goods) => ({
    ...goods,
    name: goods.title ?? goods.name,
    price: (Number(goods.price_cents) / 100).toFixed(2),
  }))

/**
 * The packages that users can buy, in four tabs. Also holds the chosen package, and the user's coupons for the
 * current tab.
 */
export function usePackages() {
  const lists = {
    combined: packageList(api.getCombinedPackages),
    word: packageList(api.getWordPackages),
    vip: packageList(api.getVipPackages),
    chirp: reactive(
      usePagedList<WelfarePackage>(api.getChirpPackages, { pageSize: Infinity, readRows: coinPackagesIn }),
    ),
  }
  const tab = ref<GoodsType>('combined')
  const list = computed(() => lists[tab.value])

  const chosenId = ref<Id>()
  const chosenPackage = computed(
    () =>
      list.value.rows.find(({ id }) => isSameId(id, chosenId.value)) ??
      (list.value.rows[0] as WelfarePackage | undefined),
  )
  // Opening another page resets the choice to the first package, except in the tab for 啾币. Switching to another app
  // does not reset it.
  onHide(() => {
    if (isAppVisible.value && tab.value !== 'chirp') chosenId.value = undefined
  })

  const coupons = reactive(
    usePagedList<UserCoupon>(() => getCoupons(tab.value, 0), {
      pageSize: Infinity,
      readRows: couponsIn,
    }),
  )

  const { isPageVisible } = usePage()
  /** The current time, updated every second, since the cards show how long a coupon is still valid. */
  const now = ref(Date.now())
  useIntervalFn(() => {
    if (isPageVisible.value) now.value = Date.now()
  }, 1000)

  function openTab(newTab: GoodsType) {
    if (newTab === tab.value) return
    tab.value = newTab
    chosenId.value = undefined
    void coupons.clearAndReload()
    if (newTab === 'chirp' && (!lists.chirp.rows.length || lists.chirp.error)) void lists.chirp.reload()
  }
  /**
   * Call this when the user taps a tab. After several quick taps, only the last tab is opened and its coupons loaded.
   */
  const openTabSoon = useDebounceFn(openTab, tapDelayMs)

  async function load() {
    const kinds: OrderType[] = ['combined', 'word', 'vip']
    const listsToLoad = [...kinds.map((kind) => lists[kind]), ...(tab.value === 'chirp' ? [lists.chirp] : [])]
    await Promise.all([...listsToLoad.map((list) => list.reload()), coupons.reload()])
    // A list without packages shows its own error. A list that still has packages goes on showing them, so its error
    // is shown as a toast.
    if (hasLoginToken() && listsToLoad.some(({ error, rows }) => error && rows.length)) showToast('加载失败')
  }

  return { tab, list, chosenPackage, chosenId, coupons, now, openTab, openTabSoon, load }
}
