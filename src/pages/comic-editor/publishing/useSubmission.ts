import { isOutcomeUnknown } from '@/api/outcomes'
import { readableReason } from '@/api/replies'
import { usePoll } from '@/composables/usePoll'
import { navigateTo } from '@/platform/pages'
import { showConfirm } from '@/shell/dialogs'
import { callComicAction, defaultFailureText, type ComicFailure } from '../calls/comic-action'
import type { Project } from '../frame/useProject'

const underReview = '该章节已进入审核，审核成功后会自动发布'
const unsigned = '您还没有成为签约作者，暂时无法发布，请前往签约中心完成签约'

async function showSignPrompt(text: string) {
  const options = { title: '签约提示', confirmText: '前往签约', closesOnOutsideTap: false }
  if (await showConfirm(text, options)) await navigateTo('/pages/sign-center/sign-center')
}

/** Hands the comic in for review, after which it cannot be changed. */
export function useSubmission({
  project,
  showMessage,
}: {
  project: Project
  showMessage: (text: string) => void
}) {
  const { start: askForState } = usePoll(project.refreshState, { intervalMs: 3000, isDone: () => true })

  /** Without a clear answer it may have arrived all the same. */
  async function findSubmitted(failure: ComicFailure) {
    if (!isOutcomeUnknown(failure)) throw failure
    await askForState()
    if (!project.isLocked.value) throw failure
    return { status: project.record.value?.publish_status }
  }

  /** Resolves once its author has been told how it went. */
  return async function submit() {
    const body = { project_id: project.projectId.value, mode: 'chapter' }
    try {
      const reply = (await callComicAction('publish_project', body).catch(findSubmitted)) ?? {}
      project.setProjectFields({ is_locked: 1, publish_status: reply.status || 'pending_audit' })
      project.refreshState().catch(() => {})
      const text = reply.message || reply.msg || underReview
      if (reply.need_sign) void showSignPrompt(text)
      else showMessage(text)
    } catch (reason) {
      const { code, data, message } = reason as ComicFailure
      const told = message === defaultFailureText ? '' : readableReason({ message })
      if (code === 403 && data?.need_sign) void showSignPrompt(told || unsigned)
      else showMessage(message)
    }
  }
}
