import { api } from '@/api'
import type { IsWanted } from '@/api/quote'
import { isSuccess, replyData } from '@/api/replies'
import { showConfirm } from '@/shell/dialogs'
import { hasLoginToken } from '@/shell/login-gates'
import { worldIdOf, type WorldPlan } from '../plan'
import { isBlank } from '../world-text/world-text'

const resultKinds = {
  text: {
    name: '世界观文案',
    loadPrice: api.checkWorldTextCost,
    defaultPrice: 2000,
    freeText: '首次生成世界观文案免费',
    warning: '',
    exists: ({ archive }: WorldPlan) => !isBlank(archive),
  },
  map: {
    name: '世界地图',
    loadPrice: api.checkWorldMapCost,
    defaultPrice: 10_000,
    freeText: '本次生成世界地图免费',
    warning: '\n\n生成需要30-180s，期间请保持网络畅通。若中途离开，稍后再次进入「创造世界」即可查看。',
    exists: ({ creationResult }: WorldPlan) => Boolean(creationResult.map_url),
  },
}
type ResultKind = keyof typeof resultKinds

/** Warns the user that the new text or map replaces the current one. Empty if there is none yet. */
function replacementWarning(kind: ResultKind, plan: WorldPlan) {
  const { name, exists } = resultKinds[kind]
  return exists(plan) ? `\n现有的${name}会被替换。` : ''
}

/**
 * Loads the price and asks the user to agree to it. If the login has expired or the user has left the page, the user
 * is not asked, and the price counts as declined.
 */
export async function confirmPrice(kind: ResultKind, plan: WorldPlan, isWanted: IsWanted) {
  const { name, loadPrice, defaultPrice, freeText, warning } = resultKinds[kind]
  const text = await loadPrice({ worldview_id: worldIdOf(plan) }).then(
    (reply) => {
      const { is_free, cost } = replyData(reply)
      return isSuccess(reply) && Number(is_free) ? freeText : `将消耗 ${cost || defaultPrice} 字包生成${name}`
    },
    () => `将消耗 ${defaultPrice.toLocaleString('en')} 字包生成${name}`,
  )
  if (!hasLoginToken() || !isWanted()) return false
  return showConfirm(text + replacementWarning(kind, plan) + warning, {
    title: `即将生成${name}`,
    confirmText: '确认生成',
  })
}

export const confirmRegeneration = (kind: ResultKind, plan: WorldPlan) =>
  showConfirm(`确认重新生成？将消耗相应字数${replacementWarning(kind, plan)}`)

export const confirmReplacement = () =>
  showConfirm('上一份文案已经写好，可以直接使用，不再扣费。现在的内容会被替换。', {
    confirmText: '使用上一份',
  })
