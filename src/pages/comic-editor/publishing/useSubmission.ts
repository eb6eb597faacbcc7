import { isOutcomeUnknown } from '@/api/outcomes'
import { readableReason } from '@/api/replies'
import { usePoll } from '@/composables/usePoll'
import { navigateTo } from '@/platform/pages'
import { showConfirm } from '@/shell/dialogs'
import { callComicAction, defaultFailureText, type ComicFailure } from '../calls/comic-action'
import type { Project } from '../frame/useProject'

const underReviewText = '该章节已进入审核，审核成功后会自动发布'
const noContractText = '您还没有成为签约作者，暂时无法发布，请前往签约中心完成签约'

async function showSignPrompt(text: string) {
  const options = { title: '签约提示', confirmText: '前往签约', closesOnOutsideTap: false }
  if (await showConfirm(text, options)) await navigateTo('/pages/sign-center/sign-center')
}

/** Returns a function that submits the comic for review. After that it can no longer be edited. */
export function useSubmission({
  project,
  showEditorMessage,
}: {
  project: Project
  showEditorMessage: (text: string) => void
}) {
  const { start: refreshUntilLoaded } = usePoll(project.refreshLock, {
    intervalMs: 3000,
    handleReply: () => true,
  })

  /**
   * Finds out whether the comic was submitted although the reply was lost. The service locks each comic that is
   * submitted, so a locked comic proves it.
   */
  async function findSubmission(failure: ComicFailure) {
    if (!isOutcomeUnknown(failure)) throw failure
    await refreshUntilLoaded()
    if (!project.isLocked.value) throw failure
    return { status: project.comic.value?.publish_status }
  }

  /** Never rejects: shows the user whether the comic was submitted or refused, and then resolves. */
  return async function submit() {
    const body = { project_id: project.projectId.value, mode: 'chapter' }
    try {
      const reply = (await callComicAction('publish_project', body).catch(findSubmission)) ?? {}
      project.setProjectFields({ is_locked: 1, publish_status: reply.status || 'pending_audit' })
      project.refreshLock().catch(() => {})
      const text = reply.message || reply.msg || underReviewText
      if (reply.need_sign) void showSignPrompt(text)
      else showEditorMessage(text)
    } catch (failure) {
      const { code, data, message } = failure as ComicFailure
      const refusalText = message === defaultFailureText ? '' : readableReason({ message })
      if (code === 403 && data?.need_sign) void showSignPrompt(refusalText || noContractText)
      else showEditorMessage(message)
    }
  }
}
