const minuteMs = 60_000
const dayMs = 24 * 60 * minuteMs

/** Formats a time for a `datetime-local` field, in Beijing time whatever the time zone of the phone is. */
export const formatBeijingDateTime = (time: number) =>
  new Date(time + 8 * 60 * minuteMs).toISOString().slice(0, 16)

export const earliestDeadline = () => formatBeijingDateTime(Date.now() + minuteMs)
export const defaultDeadline = () => formatBeijingDateTime(Date.now() + 7 * dayMs)

/**
 * Explains how much of a bounty the best answer will get. `feeBps` is the platform's fee in hundredths of a percent;
 * undefined if it could not be loaded.
 */
export function bountyHint(coins: number, feeBps: number | undefined): string {
  if (!(coins > 0)) return '填写 0 即为免费求助。'
  if (feeBps === undefined) return '发布时会核对抽成比例和预计到账金额。'
  const netCoins = (coins * (10_000 - feeBps)) / 10_000
  return `将冻结 ${coins} 啾币，平台抽成 ${feeBps / 100}%，最佳回答预计到账 ${netCoins} 啾币。`
}
