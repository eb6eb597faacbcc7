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
import { countsAnyField, isContractRefusal } from './is-contract-refusal'
import { showLongToast } from './show-long-toast'
import { signingView } from './signing-view'
import { isContractSigned, mayApplyAt, stageOf } from './stages'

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

const isAccepted = (reply: ApiReply) => !isContractRefusal(reply)
const saysSigned = (reply: ApiReply) =>
  isAccepted(reply) && isContractSigned(nestedReplyData(reply).local_status)
const pageUrl = (reply: ApiReply) => secureUrl(nestedReplyData(reply).url ?? reply.url)

/** Loads how far the author has come on the way to a contract, and takes the next step: applying or signing. */
export function useSigning() {
  const centerConfig = useRemoteValue(withSuccessFlag(api.getSignCenterConfig, countsAnyField), readCenter)
  const status = useRemoteValue(withSuccessFlag(api.getMySignStatus, countsAnyField), mergeReply<SignStatus>)
  const identity = useRemoteValue(
    withSuccessFlag(api.getVerifyStatus, countsAnyField),
    mergeReply<VerifyStatus>,
  )
  const contracts = useRemoteValue(withSuccessFlag(api.listMyContracts, countsAnyField), (body) =>
    rowsOrEmpty<SignContract>(body),
  )

  const isLoggedIn = ref<boolean>()
  const runningRefreshCount = ref(0)
  /** Whether the first refresh has ended, with or without success. */
  const isFirstRefreshDone = ref(false)

  async function refreshAll() {
    runningRefreshCount.value++
    const userValues = hasLoginToken() ? [identity, status, contracts] : []
    await Promise.all([centerConfig, ...userValues].map(({ load }) => load()))
    runningRefreshCount.value--
    isFirstRefreshDone.value = true
    // If the login has expired during the refresh, some data is missing. `isLoggedIn` is then set to false, so that
    // `onShow` loads everything again after the next login.
    isLoggedIn.value = hasLoginToken()
  }
  // Loads everything when the page opens, and again if the user has logged in or out since then.
  onShow(() => {
    if (isLoggedIn.value === hasLoginToken()) return
    isLoggedIn.value = hasLoginToken()
    void refreshAll()
  })

  const stageView = computed(() =>
    signingView({
      isLoggedIn: isLoggedIn.value === true,
      settings: centerConfig.value.value?.settings,
      status: status.value.value,
      identity: identity.value.value,
      hasLoadFailed:
        !runningRefreshCount.value && [centerConfig, status, identity].some(({ failed }) => failed.value),
    }),
  )

  async function reloadState() {
    await status.load()
    await contracts.load()
  }

  const busy = ref(false)
  async function runUnlessBusy(run: () => Promise<unknown>) {
    if (busy.value) return
    busy.value = true
    await run()
    busy.value = false
  }

  async function reloadAndCheckApplied() {
    if (await status.load()) return !mayApplyAt(stageOf(status.value.value))
    if (status.failed.value) status.clear()
    return undefined
  }

  const applyForContract = () =>
    runUnlessBusy(async () => {
      const outcomeOptions = {
        refusalText: '申请失败',
        isAccepted,
        checkDone: reloadAndCheckApplied,
        showMessage: showLongToast,
      }
      const reply = await reportOutcome(api.applySign(), outcomeOptions)
      if (!reply) return
      const { message, need_sign } = nestedReplyData(reply)
      showLongToast(message || '申请已提交')
      await reloadState()
      if (need_sign) await openSigningPage()
    })

  const signaturePoll = usePoll(api.pollSignStatus, {
    handleReply: saysSigned,
    intervalMs: 6000,
    delayMs: 6000,
    canOverlap: true,
    maxRequests: 40,
  })
  // Once the login has ended, stop asking whether the contract is signed: each further request would open the login
  // page again.
  onAppEvent('loginExpired', signaturePoll.stop)

  async function awaitSignature() {
    if ((await signaturePoll.start()) !== 'done') return
    showLongToast('签约完成，恭喜您成为签约作者')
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
      showMessage: showLongToast,
    })
    if (!reply || !isWanted()) return
    const url = pageUrl(reply)
    if (!url) return showLongToast('未获取到签署链接')
    const phone = identity.value.value?.bank_phone_masked
    showLongToast(phone ? `请在签署页用银行预留手机号 ${phone} 登录` : '正在打开签署页面…')
    await openPage(url)
    void awaitSignature()
    await status.load()
  }

  async function syncStatus() {
    const reply = await reportOutcome(api.syncSignStatus(), {
      refusalText: '同步失败',
      isAccepted,
      showMessage: showLongToast,
    })
    if (!reply) return
    showLongToast(saysSigned(reply) ? '已签约完成' : '状态已更新')
    await reloadState()
  }

  async function openContract(contract_id?: Id) {
    if (!contract_id) return
    const request = api.getContractDownload({ contract_id })
    const reply = await reportOutcome(request, {
      refusalText: '获取合同失败',
      isAccepted,
      showMessage: showLongToast,
    })
    if (!reply || !isWanted()) return
    const url = pageUrl(reply)
    if (url) await openPage(url)
    else showLongToast('暂未获取到合同文件')
  }

  return {
    centerConfig,
    status,
    identity,
    contracts,
    isLoggedIn,
    runningRefreshCount,
    isFirstRefreshDone,
    refreshAll,
    stageView,
    busy,
    applyForContract,
    startSigning: () => runUnlessBusy(openSigningPage),
    syncStatus,
    openContract,
  }
}
