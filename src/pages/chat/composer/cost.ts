/** Fixed prices in credits. A text costs as many credits as it has letters. */
const imageCredits = 1000
const replyCredits = 1000

/** The price of what the user sends, without the reply to it. */
export const inputCost = (text: string, hasImage = false) => text.length + (hasImage ? imageCredits : 0)

/**
 * The credits that are reserved until the reply has arrived: 1000 for the reply, plus the price of the input if the
 * input costs more than 1000. An input that costs up to 1000 adds nothing.
 */
export const reservedCredits = (cost: number) => (cost > replyCredits ? cost + replyCredits : replyCredits)

export function reservationNote(text: string, hasImage = false) {
  const cost = inputCost(text, hasImage)
  if (hasImage) return `（图片按 1000 字计费 + 描述 ${text.length} 字 + AI 回复押金 1000 字）`
  if (cost > replyCredits) return `（输入 ${cost} 字 + AI 回复押金 1000 字）`
  return '（输入不超过 1000 字，按 1000 字包预扣）'
}
