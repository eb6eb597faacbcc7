import { api } from '@/api'
import { isReplyLost, isOutcomeUnknown } from '@/api/outcomes'
import { isSuccess, replyData, isRefused, readableReason, replyText } from '@/api/replies'
import { useStillWanted } from '@/composables/useStillWanted'
import { navigateTo } from '@/platform/pages'
import { showConfirm } from '@/shell/dialogs'
import { askRenameOrPrivate, isDefaultUsername } from '@/shell/username-gate'
import { openCreationsTab } from '@/shell/works'
import { sectionLabels, type ArchiveSections } from '../world-text/world-text'
import { worldIdOf } from '../plan'
import { useWorldWizard } from '../world'

const readingTimeMs = 800

/**
 * The last step of the wizard, which publishes the world or saves it for its author alone. Before a world is
 * published, `openAgreement` shows an agreement. Call `finalizeWorld` when the user has accepted it.
 */
export function usePublishing(openAgreement: () => void) {
  const { plan, worldText, publishing, moderateTexts, showPageToast, discardPlan } = useWorldWizard()
  const isWanted = useStillWanted()

  const createRequest = () => ({
    worldview_id: worldIdOf(plan),
    description: worldText.text.value,
    visibility: plan.visibility,
    name: plan.worldName,
  })
  type PublishRequest = ReturnType<typeof createRequest>

  /**
   * Checks whether an earlier request has published the world although its reply was lost. Returns false for a
   * private world: the service shows it like a draft, so the app cannot tell whether the request has succeeded.
   */
  async function isPublished({ worldview_id, ...fields }: PublishRequest) {
    if (!plan.mayBePublished || fields.visibility === 'private') return false
    const reply = await api.getWorldviewDetail({ id: worldview_id }).catch(() => null)
    const world: Record<string, unknown> = replyData(reply)
    return Object.entries(fields).every(([key, value]) => String(world[key]).trim() === value.trim())
  }

  /** Resolves with a text that says what went wrong, or with an empty one if the world was published. */
  async function requestPublishing(request: PublishRequest): Promise<string> {
    if (await isPublished(request)) return ''
    let problem = '网络中断，未能确认世界是否已创建，请再试一次'
    try {
      const reply = await api.finalizeWorldview(request)
      if (isSuccess(reply)) return ''
      if (isRefused(reply)) return replyText(reply, '操作失败')
    } catch (failure: any) {
      if (!isReplyLost(failure)) problem = readableReason(failure) || '网络错误'
      if (!isOutcomeUnknown(failure)) return `操作出错：${problem}`
    }
    plan.mayBePublished = true
    return (await isPublished(request)) ? '' : `操作出错：${problem}`
  }

  function checkTexts() {
    const parts = Object.entries(sectionLabels) as [keyof ArchiveSections, string][]
    const texts = parts.map(([part, label]) => ({ text: plan.archive[part].trim(), label }))
    return moderateTexts(
      texts.filter(({ text }) => text),
      '检测到世界观文案中存在不合规内容，请修改后再继续：',
    )
  }

  async function finalizeWorld() {
    if (publishing.value) return
    publishing.value = true
    const problem = (await checkTexts()) ? await requestPublishing(createRequest()) : undefined
    if (problem === '') {
      discardPlan()
      showPageToast('世界创造完成！', 'success')
      setTimeout(() => isWanted() && openCreationsTab('world'), readingTimeMs)
      return
    }
    publishing.value = false
    if (problem) showPageToast(problem)
  }

  async function completeWorld() {
    if (plan.visibility === 'public' && isDefaultUsername()) {
      const answer = await askRenameOrPrivate({ targetName: '世界', privateLabel: '私密模式' })
      if (answer === 'edit') await navigateTo('/pages/edit-profile/edit-profile')
      else plan.visibility = 'private'
      return
    }
    if (!(await showConfirm('确认完成世界创造？完成后将无法再编辑。'))) return
    if (plan.visibility === 'public') openAgreement()
    else await finalizeWorld()
  }

  return { publishing, completeWorld, finalizeWorld }
}
