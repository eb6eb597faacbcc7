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

export const packageTabs: Record<GoodsType, string> = {
  combined: '联合套餐',
  word: '增购字包',
  vip: '订阅会员',
  chirp: '啾币充值',
}
const tapTime = 150

const packageList = (ask: () => Promise<ApiReply>) =>
  reactive(usePagedList<WelfarePackage>(ask, { pageSize: Infinity }))

const namedChirps = (data: unknown) =>
  listOrEmpty<WelfarePackage>(data).map((goods) => ({
    ...goods,
    name: goods.title ?? goods.name,
    price: (Number(goods.price_cents) / 100).toFixed(2),
  }))

/** The packages of four kinds, of which one kind is in sight and one package is chosen. */
export function usePackages() {
  const lists = {
    combined: packageList(api.getCombinedPackages),
    word: packageList(api.getWordPackages),
    vip: packageList(api.getVipPackages),
    chirp: reactive(
      usePagedList<WelfarePackage>(api.getChirpPackages, { pageSize: Infinity, rows: namedChirps }),
    ),
  }
  const tab = ref<GoodsType>('combined')
  const list = computed(() => lists[tab.value])

  const chosenId = ref<Id>()
  const chosen = computed(
    () =>
      list.value.rows.find(({ id }) => isSameId(id, chosenId.value)) ??
      (list.value.rows[0] as WelfarePackage | undefined),
  )
  // Whoever comes back from another page starts with the first one, but for 啾币; a glance at another app changes nothing.
  onHide(() => void (isAppVisible.value && tab.value !== 'chirp' && (chosenId.value = undefined)))

  const coupons = reactive(
    usePagedList<UserCoupon>(() => getCoupons(tab.value, 0), {
      pageSize: Infinity,
      rows: couponsIn,
    }),
  )

  /** Coupons end by the second. */
  const { isPageVisible: shown } = usePage()
  const now = ref(Date.now())
  useIntervalFn(() => void (shown.value && (now.value = Date.now())), 1000)

  function openTab(next: GoodsType) {
    if (next === tab.value) return
    tab.value = next
    chosenId.value = undefined
    void coupons.clearAndReload()
    if (next === 'chirp' && (!lists.chirp.rows.length || lists.chirp.error)) void lists.chirp.reload()
  }
  /** Of several quick taps only the last one counts. */
  const tapTab = useDebounceFn(openTab, tapTime)

  async function load() {
    const kinds: OrderType[] = ['combined', 'word', 'vip']
    const loaded = [...kinds.map((kind) => lists[kind]), ...(tab.value === 'chirp' ? [lists.chirp] : [])]
    await Promise.all([...loaded.map((list) => list.reload()), coupons.reload()])
    // An empty list says so itself.
    if (hasLoginToken() && loaded.some(({ error, rows }) => error && rows.length)) showToast('加载失败')
  }

  return { tab, list, chosen, chosenId, coupons, now, openTab, tapTab, load }
}
