import { reactive, toRefs } from 'vue'
import { api } from '@/api'
import { hasRequestedData } from '@/api/outcomes'
import type { Id } from '@/api/records/reply'
import { replyData } from '@/api/replies'
import { useNewestRequest } from '@/composables/useNewestRequest'
import { switchTab } from '@/platform/pages'
import { showConfirm } from '@/shell/dialogs'
import { readUser } from '@/shell/session'

/** Asks, and leads to where words are bought. */
export async function offerCredits(question = '字包不足，请先充值字包。是否跳转到会员页面？') {
  if (await showConfirm(question)) await switchTab('/pages/vip/vip')
}

export type CreationContext = ReturnType<typeof useCreationContext>

/** What the service says about whoever begins something in this world. */
export function useCreationContext(worldId: Id) {
  const context = reactive({
    /** The balance; undefined until it is known. */
    credits: undefined as number | undefined,
    worldName: '',
    userAvatar: '',
    /** Its owner may have changed it on the way: the first one gives a phone number away. */
    get penName() {
      return readUser()?.username ?? ''
    },
  })
  const newest = useNewestRequest()

  async function load() {
    const reply = await newest(api.prepareStoryCreation({ worldview_id: worldId })).catch(() => null)
    if (!hasRequestedData(reply)) return
    const { word_count, worldview, user } = replyData(reply)
    updateCredits(word_count)
    context.worldName = worldview?.name ?? ''
    context.userAvatar = user?.avatar ?? ''
  }

  /** The balance as a reply names it, if it does. */
  function updateCredits(count: unknown) {
    if (count !== undefined && count !== null) context.credits = Number(count) || 0
  }

  const isShortOf = (price: number) => context.credits !== undefined && context.credits < price

  /**
   * Before a paid step: false where the words are short, which is told. More may have been bought since they were
   * counted. Where nobody knows, the service decides.
   */
  async function checkCredits(price: number) {
    if (isShortOf(price)) context.credits = undefined
    if (context.credits === undefined) await load()
    if (!isShortOf(price)) return true
    void offerCredits()
    return false
  }

  return reactive({ ...toRefs(context), load, updateCredits, checkCredits })
}
