import type { ComicShot } from '@/api/records/comics'

const drawnStatus = 2
const states: Record<number, string> = { 0: '尚未生成', 1: '生成中', 3: '生成失败' }

/**
 * Tells the user why it takes long to merge the pictures and texts of a page into one image: the service is busy. If
 * some pictures of the page are not drawn yet, the text lists them, too.
 */
export function slownessText(shots: ComicShot[]): string {
  const unfinishedShotTexts = shots
    .filter(({ shot_status }) => Number(shot_status) !== drawnStatus)
    .map(({ shot_no, shot_status }) => `第${shot_no}格（${states[Number(shot_status)] ?? '状态异常'}）`)
  const reason = unfinishedShotTexts.length ? `；本页${unfinishedShotTexts.join('、')}镜头未完成生成` : ''
  return `合成较慢（服务器繁忙）${reason}，正在后台继续等待结果…`
}
