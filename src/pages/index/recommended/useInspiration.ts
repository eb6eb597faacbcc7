import { useTimeoutFn } from '@vueuse/core'
import { onScopeDispose, ref } from 'vue'
import { articleCalls } from '@/api/calls/articles'
import { isSuccess } from '@/api/replies'
import { showToast } from '@/platform/dialogs'
import { onAppEvent } from '@/platform/events'
import { onShow } from '@/platform/page-hooks'
import { navigateTo, topPage } from '@/platform/pages'
import { getStorage } from '@/platform/storage'
import { copyText } from '@/platform/system'
import { readUser } from '@/shell/session'
import { openCreationDrawer } from '@/shell/works'

const openLogin = () => void navigateTo('/pages/login/login')

/**
 * The idea for a story that the home page shows to signed-in users each day. They can load another idea, or copy the
 * idea and start a book with it.
 */
export function useInspiration() {
  const isSignedIn = ref(false)
  const content = ref('')
  const loading = ref(false)
  /** True if no idea for a story could be loaded. The user is then asked to tap the button that loads one. */
  const isMissing = ref(false)
  const isOpeningDrawer = ref(false)
  let lastToken = ''
  let fetchGeneration = 0
  onScopeDispose(() => fetchGeneration++)

  function syncLogin() {
    const token = getStorage<string>('token')
    if (token !== lastToken) {
      lastToken = token
      fetchGeneration++
      content.value = ''
      loading.value = false
      isMissing.value = false
    }
    isSignedIn.value = Boolean(token && readUser())
    return isSignedIn.value
  }

  async function load(request: typeof articleCalls.getInspiration) {
    if (loading.value) return
    const thisRequest = ++fetchGeneration
    loading.value = true
    // If the request fails, the old idea stays on the screen.
    const reply = await request().catch(() => undefined)
    if (thisRequest !== fetchGeneration) return
    if (isSuccess(reply) && reply?.data?.content) content.value = String(reply.data.content)
    isMissing.value = !content.value
    loading.value = false
  }

  function loadInspiration(force = false) {
    if (syncLogin() && (force || !content.value)) void load(articleCalls.getInspiration)
  }
  onShow(() => loadInspiration())
  onAppEvent('loginSuccess', () => loadInspiration(true))
  onAppEvent('user:logout', syncLogin)

  function loadAnother() {
    if (syncLogin()) return void load(articleCalls.refreshInspiration)
    showToast('您还未登录')
    openLogin()
  }

  /**
   * Opens the drawer for a new book after a second, so that the user can read the toast first. Does nothing if the
   * user has opened another page meanwhile.
   */
  const { start: openDrawerSoon } = useTimeoutFn(
    (startPage: ReturnType<typeof topPage>) => {
      isOpeningDrawer.value = false
      if (topPage() !== startPage) return
      if (syncLogin()) void openCreationDrawer()
      else openLogin()
    },
    1000,
    { immediate: false },
  )

  async function copyAndOpenDrawer() {
    if (!content.value || isOpeningDrawer.value) return
    isOpeningDrawer.value = true
    const startPage = topPage()
    try {
      await copyText(content.value)
      showToast('已复制，正在跳转...')
      openDrawerSoon(startPage)
    } catch {
      isOpeningDrawer.value = false
    }
  }

  return {
    isSignedIn,
    content,
    loading,
    isMissing,
    isOpeningDrawer,
    loadInspiration,
    loadAnother,
    copyAndOpenDrawer,
  }
}
