import { useStillWanted } from '@/composables/useStillWanted'
import { onBackPress } from '@/platform/page-hooks'
import { redirectTo, reLaunch } from '@/platform/pages'
import { showConfirm } from '@/shell/dialogs'
import type { WorldPlan } from './plan'
import { isRequestPending } from './result/useWorldRequest'
import type { World } from './world'

type Needs = Pick<World, 'plan' | 'generation' | 'publishing' | 'discardPlan'>

/** What was paid for, or may have been, and exists nowhere else. */
const paidResults = (plan: WorldPlan) => [
  ...(plan.creationResult.description || isRequestPending('text', plan) ? ['世界观文案'] : []),
  ...(plan.creationResult.map_url || plan.mapTask || isRequestPending('map', plan) ? ['世界地图'] : []),
]

const paidFor = { map: '地图仍在绘制', text: '文案仍在生成' }

/**
 * The way out, by the page's own button as by the phone's: it gives up the world, and says so. One for which something
 * was paid stays, and so does one that is being published.
 */
export function useLeaving({ plan, generation, publishing, discardPlan }: Needs) {
  const isWanted = useStillWanted()

  function whatIsKept() {
    if (publishing.value) return '世界正在创建'
    const { value } = generation.runningKind
    if (value) return `${paidFor[value]}，稍后再次进入「创造世界」即可查看`
    const paid = paidResults(plan)
    return paid.length && `${paid.join('和')}会为您保留，稍后再次进入「创造世界」即可继续`
  }

  async function askToLeave() {
    const kept = whatIsKept()
    if (!(await showConfirm(`${kept || '返回后将不会保存任何数据'}，确定要返回吗？`))) return
    if (kept) plan.isLeft = true
    else discardPlan()
    await reLaunch('/pages/novels/novels')
  }

  onBackPress(() => {
    void askToLeave()
    return true
  })

  /** Of a world that was left: false when its author begins anew instead, or has closed the page. Back goes on with it. */
  async function askToGoOn() {
    if (!plan.isLeft) return true
    const name = plan.worldName.trim()
    const dropped = ['已填写的设定', ...paidResults(plan)].join('、')
    const text = `${name ? `「${name}」` : '上次的世界'}还没有完成。重新开始会放弃${dropped}。`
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

  return { askToLeave, askToGoOn }
}
