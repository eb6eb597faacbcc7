import { showAlert } from '@/shell/dialogs'

export const isQueueFull = (failure: any) =>
  [true, 1, '1'].includes(failure?.data?.queue_full) || String(failure?.message ?? '').includes('队列已满')

/** Shows that no more pictures can be ordered for now. False when the failure is another one. */
export function reportFullQueue(failure: any): boolean {
  if (!isQueueFull(failure)) return false
  const usual = '当前已有 5 个生成任务在排队，请等待完成后再试。'
  void showAlert(failure.message || usual, {
    title: '生成队列已满',
    confirmText: '知道了',
    closesOnOutsideTap: true,
  })
  return true
}
