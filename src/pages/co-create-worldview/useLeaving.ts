import { onBackPress } from '@/platform/page-hooks'
import { reLaunch } from '@/platform/pages'
import { showConfirm } from '@/shell/dialogs'
import type { World } from './world'

type Needs = Pick<World, 'generation' | 'publishing' | 'giveUp'>

const paidFor = { map: '地图仍在绘制', text: '文案仍在生成' }

/**
 * The way out, by the page's own button as by the phone's: it gives up the world, and says so. One of which something
 * is being made stays, since that is paid, and so does one that is being published.
 */
export function useLeaving({ generation, publishing, giveUp }: Needs) {
  function whatIsKept() {
    if (publishing.value) return '世界正在创建'
    const { value } = generation.making
    return value && `${paidFor[value]}，稍后再次进入「创造世界」即可查看`
  }

  async function askToLeave() {
    const kept = whatIsKept()
    if (!(await showConfirm(`${kept ?? '返回后将不会保存任何数据'}，确定要返回吗？`))) return
    if (!kept) giveUp()
    await reLaunch('/pages/novels/novels')
  }

  onBackPress(() => {
    void askToLeave()
    return true
  })

  return { askToLeave }
}
