import { reactive, toRefs } from 'vue'
import { api } from '@/api'
import { hasRequestedData } from '@/api/outcomes'
import type { Id } from '@/api/records/reply'
import { replyData } from '@/api/replies'
import { useNewestRequest } from '@/composables/useNewestRequest'
import { switchTab } from '@/platform/pages'
import { showConfirm } from '@/shell/dialogs'
import { readUser } from '@/shell/session'

/** Asks the user whether to buy credits, and opens the page that sells them. */
export async function offerCredits(question = '字包不足，请先充值字包。是否跳转到会员页面？') {
  if (await showConfirm(question)) await switchTab('/pages/vip/vip')
}

export type CreationContext = ReturnType<typeof useCreationContext>

/** The user's credits and avatar and the name of the world, for the drawers that create stories and chapters. */
export function useCreationContext(worldId: Id) {
  const context = reactive({
    credits: undefined as number | undefined,
    worldName: '',
    userAvatar: '',
    /**
     * The author name for a new story. Read from the device each time, because the user may change the name while the
     * drawer is open. The old name may be a default name, which contains the phone number and must not be published.
     */
    get penName() {
      return readUser()?.username ?? ''
    },
  })
  const ifNewest = useNewestRequest()

  async function load() {
    const reply = await ifNewest(api.prepareStoryCreation({ worldview_id: worldId })).catch(() => null)
    if (!hasRequestedData(reply)) return
    const { word_count, worldview, user } = replyData(reply)
    updateCredits(word_count)
    context.worldName = worldview?.name ?? ''
    context.userAvatar = user?.avatar ?? ''
  }

  /** Stores the balance that a reply contains. Replies without a balance change nothing. */
  function updateCredits(count: unknown) {
    if (count !== undefined && count !== null) context.credits = Number(count) || 0
  }

  const isShortOf = (price: number) => context.credits !== undefined && context.credits < price

  /**
   * Returns whether the user has enough credits. If not, offers to buy some.
   *
   * If the balance seems too low, it is loaded again first, because the user may have bought credits in the meantime.
   * If the balance is unknown, returns true, and the service decides.
   */
  async function checkOrOfferCredits(price: number) {
    if (isShortOf(price)) context.credits = undefined
    if (context.credits === undefined) await load()
    if (!isShortOf(price)) return true
    void offerCredits()
    return false
  }

  return reactive({ ...toRefs(context), load, updateCredits, checkOrOfferCredits })
}
