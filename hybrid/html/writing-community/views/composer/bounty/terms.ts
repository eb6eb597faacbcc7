const minute = 60_000
const day = 24 * 60 * minute

/** To the minute, whatever the clock of the phone is set to. */
export const formatBeijingDateTime = (time: number) =>
  new Date(time + 8 * 60 * minute).toISOString().slice(0, 16)

export const earliestDeadline = () => formatBeijingDateTime(Date.now() + minute)
export const usualDeadline = () => formatBeijingDateTime(Date.now() + 7 * day)

/** What becomes of a bounty; the platform's part is given in hundredths of a percent. */
export function bountyHint(coins: number, rate: number | undefined): string {
  if (!(coins > 0)) return '填写 0 即为免费求助。'
  if (rate === undefined) return '发布时会核对抽成比例和预计到账金额。'
  const net = (coins * (10_000 - rate)) / 10_000
  return `将冻结 ${coins} 啾币，平台抽成 ${rate / 100}%，最佳回答预计到账 ${net} 啾币。`
}
