import type { SignCenterSettings, SignStatus, VerifyStatus } from '@/api/records/signing'
import { isExplicitlyFalse } from '@/api/replies'
import { isContractSigned, isVerified, needsIdentity, needsSignature, stageOf, stages } from './stages'

/** The data that decides what the page shows. A field is undefined until it is loaded. */
export interface SigningData {
  isLoggedIn: boolean
  settings?: SignCenterSettings
  status?: SignStatus
  identity?: VerifyStatus
  /** True if the last attempt to load some of this data has failed. */
  hasLoadFailed?: boolean
}

/**
 * What the main button does. If the author cannot continue, `obstacle` is the reason, which is shown after a tap on
 * the button.
 */
export type NextStep = 'login' | 'load' | 'apply' | 'identify' | 'sign' | { obstacle: string }

interface StageView {
  title: string
  text: string
  /** A short status below the text, such as 待电子签署. */
  statusText: string
  buttonText: string
  nextStep: NextStep
}

const noWorkText = '签约需要先有一部通过平台审核的漫画作品，请先完成创作并提交审核。'
const endedStageTexts: Record<number, [title: string, text: string]> = {
  [stages.refused]: ['签约审核未通过', '资料未通过审核，可完善后重新申请。'],
  [stages.declined]: ['合同已拒签', '您已拒签合同，可在冷却期结束后重新申请。'],
  [stages.expired]: ['合同已过期', '签署期限已过，可重新发起签约申请。'],
  [stages.withdrawn]: ['合同已撤回', '合同已撤回，可重新发起签约申请。'],
}

function viewBeforeApplication(stage: number, status: SignStatus): StageView {
  const isEligible = !isExplicitlyFalse(status.sign_eligible)
  const [title, text] = endedStageTexts[stage] ?? [
    isEligible ? '成为签约作者' : '先完成一部漫画作品',
    isEligible
      ? '您的作品已通过审核，点击下方按钮提交签约申请，平台审核通过后完成实名认证与电子签署。'
      : '签约需要先有一部通过平台审核的漫画作品：完成漫画创作并提交审核，审核通过后即可申请签约。',
  ]
  return {
    title,
    text: (stage === stages.refused && status.reject_reason) || text,
    statusText: isEligible ? status.sign_status_text || '未签约' : '未满足签约条件',
    buttonText: isEligible ? (endedStageTexts[stage] ? '重新申请签约' : '提交签约申请') : '暂不符合签约条件',
    nextStep: isEligible ? 'apply' : { obstacle: status.sign_eligible_reason || noWorkText },
  }
}

function viewOf(stage: number, status: SignStatus, identity?: VerifyStatus): StageView {
  if (stage === stages.applicationAccepted)
    return {
      title: '签约资质审核已通过',
      text: '资质审核已通过，请先完成实名核验，随后即可在线签署电子合同。',
      statusText: '待实名核验',
      buttonText: '立即实名认证',
      nextStep: 'identify',
    }
  if (stage === stages.underReview)
    return {
      title: '签约申请审核中',
      text: '平台正在审核您的创作资质，审核结果会通过消息中心通知您。',
      statusText: '资质审核中',
      buttonText: '资质审核中，请耐心等待',
      nextStep: { obstacle: '您的签约申请正在平台审核中，审核结果会通过消息中心通知您' },
    }
  if (needsSignature(stage))
    return {
      title: '待完成电子签署',
      text: '签约协议已生成，请点击下方按钮完成签署。',
      statusText: '待电子签署',
      buttonText: '立即签署电子合同',
      nextStep: isVerified(identity) ? 'sign' : 'identify',
    }
  if (isContractSigned(stage))
    return {
      title: '您已是签约作者',
      text: '您的电子签约合同已生效，可前往漫画编辑器发布章节。',
      statusText: status.sign_status_text || '已签约',
      buttonText: '已完成签约',
      nextStep: { obstacle: '您已完成签约' },
    }
  return viewBeforeApplication(stage, status)
}

const defaultTitle = '作者签约中心'

/**
 * The view while data is missing. Its button neither applies for a contract nor signs one, since the author may
 * already have done so.
 */
function loadingView(hasFailed?: boolean): StageView {
  const statusText = hasFailed ? '加载失败' : '加载中...'
  const buttonText = hasFailed ? '加载失败，点击重试' : statusText
  return {
    title: defaultTitle,
    text: '',
    statusText,
    buttonText,
    nextStep: hasFailed ? 'load' : { obstacle: statusText },
  }
}

function hintOf(stage: number, { isLoggedIn, settings, status, identity }: SigningData) {
  if (settings && !settings.enabled) return settings.not_ready_reason || '签约功能尚未开启'
  if (!isLoggedIn || !status) return ''
  if (isExplicitlyFalse(status.sign_eligible)) return status.sign_eligible_reason || noWorkText
  if (!needsSignature(stage) || !isVerified(identity)) return ''
  const phone = identity?.bank_phone_masked
  const phoneText = phone ? `银行预留手机号 ${phone}` : '实名核验时填写的银行预留手机号'
  return `签署会跳转浏览器，请用${phoneText}登录并接收验证码；若浏览器里已是其它账号，请先退出或改用无痕窗口。`
}

/**
 * Returns the title, texts and main button of the page. They depend on how far the author has come on the way to a
 * contract.
 */
export function signingView(signingData: SigningData) {
  const { isLoggedIn, settings, status, identity, hasLoadFailed } = signingData
  const stage = isLoggedIn ? stageOf(status, identity) : stages.none
  const isLoaded = settings && status && (identity || !needsIdentity(stage))
  const view = isLoggedIn && !isLoaded ? loadingView(hasLoadFailed) : viewOf(stage, status ?? {}, identity)
  if (!settings?.enabled) view.title = defaultTitle
  if (settings && !settings.enabled) {
    view.statusText = '功能未开启'
    view.buttonText = '签约功能未开启'
    view.nextStep = { obstacle: settings.not_ready_reason || '签约功能尚未开启' }
  } else if (!isLoggedIn) view.statusText = '未登录'
  if (!isLoggedIn) Object.assign(view, { buttonText: '登录后签约', nextStep: 'login' })
  return { ...view, stage, hint: hintOf(stage, signingData) }
}

export const stepNames = ['作品审核', '签约申请', '实名与收款', '电子签署', '签约完成']

/**
 * Returns which steps of the step bar are done, and the index of the next one. The index is -1 if all are done, or if
 * the author cannot apply.
 */
export function signingProgress({ status, identity }: Pick<SigningData, 'status' | 'identity'>) {
  const stage = stageOf(status, identity)
  const isEligible = Boolean(status) && !isExplicitlyFalse(status?.sign_eligible)
  // `identity` may be loaded before `status`. Until `status` is loaded, no other step is marked as done, so do not
  // mark the identity check either. It would look as if the application were missing.
  const hasPassedCheck = Boolean(status) && isVerified(identity)
  const isDone = isContractSigned(stage)
  const isApplicationAccepted = isDone || needsIdentity(stage)
  const stepsDone = [isEligible, isApplicationAccepted, isDone || hasPassedCheck, isDone, isDone]
  if (isDone) return { stepsDone, currentIndex: -1 }
  if (isApplicationAccepted) return { stepsDone, currentIndex: hasPassedCheck ? 3 : 2 }
  return { stepsDone, currentIndex: isEligible || stage === stages.underReview ? 1 : -1 }
}
