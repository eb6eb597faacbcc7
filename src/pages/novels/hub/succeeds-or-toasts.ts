import type { ApiReply } from '@/api/records/reply'
import { isRefused } from '@/api/replies'
import { showToast } from '@/platform/dialogs'
import { reportOutcome, type OutcomeOptions } from '@/shell/report-outcome'

/**
 * Resolves with true if a change was saved, and shows `failureText` if not. Any reply that is not a refusal counts as
 * success. If the reply was lost, `checkDone` finds out whether the change was saved.
 */
export const succeedsOrToasts = async (
  request: Promise<ApiReply>,
  failureText = '操作失败',
  checkDone?: OutcomeOptions['checkDone'],
) =>
  Boolean(
    await reportOutcome(request, {
      refusalText: failureText,
      isAccepted: (reply) => !isRefused(reply),
      checkDone,
      showMessage: () => showToast(failureText),
    }),
  )
