import { computed, ref } from 'vue'
import { api } from '@/api'
import { withSuccessFlag } from '@/api/outcomes'
import type { ApiReply, Id } from '@/api/records/reply'
import type {
  SignCenterSettings,
  SignContract,
  SignModule,
  SignStatus,
  VerifyStatus,
} from '@/api/records/signing'
import { nestedReplyData, listOrEmpty, rowsOrEmpty, recordOrEmpty } from '@/api/replies'
import { useRemoteValue } from '@/composables/useRemoteValue'
import { usePoll } from '@/composables/usePoll'
import { useStillWanted } from '@/composables/useStillWanted'
import { onAppEvent } from '@/platform/events'
import { onShow } from '@/platform/page-hooks'
import { navigateTo } from '@/platform/pages'
import { openSystemBrowser } from '@/platform/system'
import { hasLoginToken } from '@/shell/login-gates'
import { secureUrl } from '@/shell/secure-url'
import { reportOutcome } from '@/shell/report-outcome'
import { anyField, hasDeclined } from './has-declined'
import { say } from './say'
import { signingView } from './signing-view'
import { isSigned, mayApplyAt, stageOf } from './stages'

/** Merges a reply into the previous value, since the service may leave out fields that have not changed. */
const mergeReply = <T extends object>(reply: T, before?: T): T => ({ ...before, ...reply })

interface Center {
  settings: SignCenterSettings
  modules: SignModule[]
}
const readCenter = (body: Record<string, any>, before?: Center): Center => ({
  settings: mergeReply(recordOrEmpty(body.config ?? body), before?.settings),
  modules: listOrEmpty<SignModule>(body.modules),
})

const isAccepted = (reply: ApiReply) => !hasDeclined(reply)
const saysSigned = (reply: ApiReply) => isAccepted(reply) && isSigned(nestedReplyData(reply).local_status)
const pageUrl = (reply: ApiReply) => secureUrl(nestedReplyData(reply).url ?? reply.url)

/** Loads how far the author has come on the way to a contract, and takes the next step: applying or signing. */
export function useSigning() {
  const center = useRemoteValue(withSuccessFlag(api.getSignCenterConfig, anyField), readCenter)
  const status = useRemoteValue(withSuccessFlag(api.getMySignStatus, anyField), mergeReply<SignStatus>)
  const identity = useRemoteValue(withSuccessFlag(api.getVerifyStatus, anyField), mergeReply<VerifyStatus>)
  const contracts = useRemoteValue(withSuccessFlag(api.listMyContracts, anyField), (body) =>
    rowsOrEmpty<SignContract>(body),
  )

  const isSignedIn = ref<boolean>()
  const runningRefreshes = ref(0)

  async function refreshAll() {
    runningRefreshes.value++
    const userValues = hasLoginToken() ? [identity, status, contracts] : []
    await Promise.all([center, ...userValues].map(({ load }) => load()))
    runningRefreshes.value--
    // If the login has expired meanwhile, some data was not loaded. `onShow` loads it after the next login, when it
    // sees that `isSignedIn` has changed.
    isSignedIn.value = hasLoginToken()
  }
  // Loads everything again if the user has logged in or out since the page was last visible.
  onShow(() => {
    if (isSignedIn.value === hasLoginToken()) return
    isSignedIn.value = hasLoginToken()
    void refreshAll()
  })

  const view = computed(() =>
    signingView({
      isSignedIn: isSignedIn.value === true,
      settings: center.value.value?.settings,
      status: status.value.value,
      identity: identity.value.value,
      hasLoadFailed: !runningRefreshes.value && [center, status, identity].some(({ failed }) => failed.value),
    }),
  )

  async function reloadState() {
    await status.load()
    await contracts.load()
  }

  const busy = ref(false)
  async function runOnce(run: () => Promise<unknown>) {
    if (busy.value) return
    busy.value = true
    await run()
    busy.value = false
  }

  async function hasApplied() {
    await status.load()
    if (!status.failed.value) return !mayApplyAt(stageOf(status.value.value))
    status.clear()
    return undefined
  }

  const apply = () =>
    runOnce(async () => {
      const change = { refusalText: '申请失败', isAccepted, checkDone: hasApplied, showMessage: say }
      const reply = await reportOutcome(api.applySign(), change)
      if (!reply) return
      const { message, need_sign } = nestedReplyData(reply)
      say(message || '申请已提交')
      await reloadState()
      if (need_sign) await openSigningPage()
    })

  const signaturePoll = usePoll(api.pollSignStatus, {
    isDone: saysSigned,
    intervalMs: 6000,
    delayMs: 6000,
    canOverlap: true,
    maxChecks: 40,
  })
  // Once the login has ended, stop asking whether the contract is signed: each further request would open the login
  // page again.
  onAppEvent('loginEnded', signaturePoll.stop)

  async function awaitSignature() {
    if ((await signaturePoll.start()) !== 'done') return
    say('签约完成，恭喜您成为签约作者')
    await refreshAll()
  }

  const isWanted = useStillWanted()

  async function openPage(url: string) {
    const isOpen = await openSystemBrowser(url).catch(() => false)
    if (!isOpen) await navigateTo('/pages/webview/webview', { url })
  }

  async function openSigningPage() {
    const reply = await reportOutcome(api.getSignLink(), {
      refusalText: '获取签署链接失败',
      isAccepted,
      showMessage: say,
    })
    if (!reply || !isWanted()) return
    const page = pageUrl(reply)
    if (!page) return say('未获取到签署链接')
    const phone = identity.value.value?.bank_phone_masked
    say(phone ? `请在签署页用银行预留手机号 ${phone} 登录` : '正在打开签署页面…')
    await openPage(page)
    void awaitSignature()
    await status.load()
  }

  async function synchronise() {
    const reply = await reportOutcome(api.syncSignStatus(), {
      refusalText: '同步失败',
      isAccepted,
      showMessage: say,
    })
    if (!reply) return
    say(saysSigned(reply) ? '已签约完成' : '状态已更新')
    await reloadState()
  }

  async function openContract(contract_id?: Id) {
    if (!contract_id) return
    const request = api.getContractDownload({ contract_id })
    const reply = await reportOutcome(request, { refusalText: '获取合同失败', isAccepted, showMessage: say })
    if (!reply || !isWanted()) return
    const page = pageUrl(reply)
    if (page) await openPage(page)
    else say('暂未获取到合同文件')
  }

  return {
    center,
    status,
    identity,
    contracts,
    isSignedIn,
    runningRefreshes,
    refreshAll,
    view,
    busy,
    apply,
    sign: () => runOnce(openSigningPage),
    synchronise,
    openContract,
  }
}
