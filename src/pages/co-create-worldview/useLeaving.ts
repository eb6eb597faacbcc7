import { useStillWanted } from '@/composables/useStillWanted'
import { onBackPress } from '@/platform/page-hooks'
import { redirectTo } from '@/platform/pages'
import { showConfirm } from '@/shell/dialogs'
import { openCreationsTab } from '@/shell/works'
import type { WorldPlan } from './plan'
import { isRequestPending } from './result/useWorldRequest'
import type { WorldWizard } from './world'

type LeavingOptions = Pick<WorldWizard, 'plan' | 'generation' | 'publishing' | 'discardPlan'>

/**
 * Returns the names of the results for which the user has paid, or may have paid. Discarding the plan would lose
 * them.
 */
const paidResultNames = (plan: WorldPlan) => [
  ...(plan.creationResult.description || isRequestPending('text', plan) ? ['世界观文案'] : []),
  ...(plan.creationResult.map_url || plan.mapTask || isRequestPending('map', plan) ? ['世界地图'] : []),
]

const runningTexts = { map: '地图仍在绘制', text: '文案仍在生成' }

/**
 * Asks the user before they leave the wizard, by its own back button or that of the phone. Leaving discards the
 * world, unless something was paid for or the world is being published.
 */
export function useLeaving({ plan, generation, publishing, discardPlan }: LeavingOptions) {
  const isWanted = useStillWanted()

  function textIfKept() {
    if (publishing.value) return '世界正在创建'
    const { value } = generation.runningKind
    if (value) return `${runningTexts[value]}，稍后再次进入「创造世界」即可查看`
    const paid = paidResultNames(plan)
    return paid.length && `${paid.join('和')}会为您保留，稍后再次进入「创造世界」即可继续`
  }

  async function confirmAndLeave() {
    const keptText = textIfKept()
    if (!(await showConfirm(`${keptText || '返回后将不会保存任何数据'}，确定要返回吗？`))) return
    if (keptText) plan.isLeft = true
    else discardPlan()
    await openCreationsTab('world')
  }

  onBackPress(() => {
    void confirmAndLeave()
    return true
  })

  /**
   * If the user has left a world unfinished, asks whether to continue it. Resolves with false if they start a new
   * one, or have closed the page. Closing the question with the back button counts as continuing.
   */
  async function offerToContinue() {
    if (!plan.isLeft) return true
    const name = plan.worldName.trim()
    const discardedParts = ['已填写的设定', ...paidResultNames(plan)].join('、')
    const text = `${name ? `「${name}」` : '上次的世界'}还没有完成。重新开始会放弃${discardedParts}。`
    const startsAnew = await showConfirm(text, {
      title: '继续上次的世界？',
      confirmText: '重新开始',
      cancelText: '继续创造',
      closesOnOutsideTap: false,
      isWanted,
    })
    if (!isWanted()) return false
    plan.isLeft = false
    if (!startsAnew) return true
    discardPlan()
    await redirectTo('/pages/co-create-worldview/co-create-worldview')
    return false
  }

  return { confirmAndLeave, offerToContinue }
}
