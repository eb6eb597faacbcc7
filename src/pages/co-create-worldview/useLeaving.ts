import { onBackPress } from '@/platform/page-hooks'
import { reLaunch } from '@/platform/pages'
import { showConfirm } from '@/shell/dialogs'
import type { World } from './world'

/**
 * The way out, by the page's own button as by the phone's: it gives up the world, and says so. One whose map is being
 * drawn stays, since that is paid.
 */
export function useLeaving({ generation, giveUp }: Pick<World, 'generation' | 'giveUp'>) {
  async function askToLeave() {
    const isKept = generation.making.value === 'map'
    const question = isKept
      ? '地图仍在绘制，再次进入「创造世界」即可查看，确定要返回吗？'
      : '返回后将不会保存任何数据，确定要返回吗？'
    if (!(await showConfirm(question))) return
    if (!isKept) giveUp()
    await reLaunch('/pages/novels/novels')
  }

  onBackPress(() => {
    void askToLeave()
    return true
  })

  return { askToLeave }
}
