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

/** An idea a day for whoever is signed in, another one on demand, and the way from an idea to a book. */
export function useInspiration() {
  const isSignedIn = ref(false)
  const content = ref('')
  const loading = ref(false)
  /** The service had none: until there is one, the user is asked to fetch it. */
  const isMissing = ref(false)
  const copying = ref(false)
  let lastToken = ''
  let newest = 0
  onScopeDispose(() => newest++)

  function checkLogin() {
    const token = getStorage<string>('token')
    if (token !== lastToken) {
      lastToken = token
      newest++
      content.value = ''
      loading.value = false
      isMissing.value = false
    }
    isSignedIn.value = Boolean(token && readUser())
    return isSignedIn.value
  }

  async function load(request: typeof articleCalls.getInspiration) {
    if (loading.value) return
    const own = ++newest
    loading.value = true
    // Without an answer the idea that is there stays.
    const reply = await request().catch(() => undefined)
    if (own !== newest) return
    if (isSuccess(reply) && reply?.data?.content) content.value = String(reply.data.content)
    isMissing.value = !content.value
    loading.value = false
  }

  function loadInspiration(force = false) {
    if (checkLogin() && (force || !content.value)) void load(articleCalls.getInspiration)
  }
  onShow(() => loadInspiration())
  onAppEvent('loginSuccess', () => loadInspiration(true))
  onAppEvent('user:logout', checkLogin)

  function renew() {
    if (checkLogin()) return void load(articleCalls.refreshInspiration)
    showToast('您还未登录')
    openLogin()
  }

  /** The user reads first what has happened, and may have gone elsewhere by then. */
  const { start: leaveSoon } = useTimeoutFn(
    (here: ReturnType<typeof topPage>) => {
      copying.value = false
      if (topPage() !== here) return
      if (checkLogin()) void openCreationDrawer()
      else openLogin()
    },
    1000,
    { immediate: false },
  )

  async function startBook() {
    if (!content.value || copying.value) return
    copying.value = true
    const here = topPage()
    try {
      await copyText(content.value)
      showToast('已复制，正在跳转...')
      leaveSoon(here)
    } catch {
      copying.value = false
    }
  }

  return { isSignedIn, content, loading, isMissing, copying, loadInspiration, renew, startBook }
}
