import { readableReason } from '@/api/replies'
import { showAlert } from '@/shell/dialogs'
import { defaultFailureText } from './comic-action'

export const isQueueFullError = (failure: any) =>
  [true, 1, '1'].includes(failure?.data?.queue_full) || String(failure?.message ?? '').includes('队列已满')

/** If a request failed because too many pictures are already waiting to be drawn, shows a dialog and returns true. */
export function reportFullQueue(failure: any): boolean {
  if (!isQueueFullError(failure)) return false
  const reason = failure.message !== defaultFailureText && readableReason({ message: failure.message })
  void showAlert(reason || '当前已有 5 个生成任务在排队，请等待完成后再试。', {
    title: '生成队列已满',
    confirmText: '知道了',
    closesOnOutsideTap: true,
  })
  return true
}
