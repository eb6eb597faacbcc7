import { api } from '@/api'
import type { ApiError } from '@/api/records/reply'
import type { World } from '@/api/records/world'
import { usePage } from '@/platform/page-hooks'
import { goBackOrHome } from '@/platform/pages'
import { showAlert, showConfirm } from '@/shell/dialogs'
import { isDefaultUsername } from '@/shell/username-gate'
import { madeOrTold } from '@/shell/tell-outcome'

/** What only the creator of a world decides. `askToAgree` leads to `switchToCoCreation`. */
export function useWorldSettings(worldId: number, world: () => World, askToAgree: () => void) {
  const { shown } = usePage()

  function startCoCreationSwitch() {
    if (!isDefaultUsername()) return askToAgree()
    void showAlert('请先修改用户名后再转为共创发布。\n\n您可以在「我的 - 个人资料」中修改用户名。')
  }

  async function switchToCoCreation() {
    const request = api.switchWorldVisibility({ world_id: worldId, visibility: 'public' })
    const reply = await madeOrTold(request, { refused: '转换失败', failed: '转换失败，请稍后重试' })
    if (!reply) return
    await showAlert(reply.msg || '已转为共创发布')
    world().visibility = 'public'
  }

  async function isGone() {
    const reply = await api.getWorldviewDetail({ id: worldId }).catch((failure: ApiError) => failure)
    return Number(reply.code) === 404
  }

  async function deleteWorldAfterConfirm() {
    const question =
      '删除后该世界将不再出现在推荐页、发现页和你的主页，但已收藏用户仍可正常使用。确定要删除吗？'
    if (!(await showConfirm(question))) return
    const words = { refused: '删除失败', failed: '删除失败，请重试' }
    if (!(await madeOrTold(api.deleteWorld({ world_id: worldId }), words, isGone))) return
    await showAlert('删除成功')
    // Its creator may have left meanwhile.
    if (shown.value) await goBackOrHome()
  }

  return { startCoCreationSwitch, switchToCoCreation, deleteWorldAfterConfirm }
}
