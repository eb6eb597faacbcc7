import type { ApiReply } from '@/api/records/reply'
import { isRefused } from '@/api/replies'
import { showToast } from '@/platform/dialogs'
import { reportOutcome, type OutcomeOptions } from '@/shell/report-outcome'

/** Whether a change was made, which may be answered without a verdict. Its user hears only that it was not. */
export const succeeds = async (
  request: Promise<ApiReply>,
  whenNot = '操作失败',
  checkDone?: OutcomeOptions['checkDone'],
) =>
  Boolean(
    await reportOutcome(request, {
      refusalText: whenNot,
      isAccepted: (reply) => !isRefused(reply),
      checkDone,
      showMessage: () => showToast(whenNot),
    }),
  )
