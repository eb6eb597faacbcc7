/** What a picture and a reply count, in words of the balance. */
const pictureWords = 1000
const replyWords = 1000

export const estimateOf = (text: string, hasPicture = false) => text.length + (hasPicture ? pictureWords : 0)

/** What is held back until the reply has come. Short messages are part of what a reply costs. */
export const preDeductionOf = (estimate: number) =>
  estimate > replyWords ? estimate + replyWords : replyWords

export function preDeductionNote(text: string, hasPicture = false) {
  const estimate = estimateOf(text, hasPicture)
  if (hasPicture) return `（图片按 1000 字计费 + 描述 ${text.length} 字 + AI 回复押金 1000 字）`
  if (estimate > replyWords) return `（输入 ${estimate} 字 + AI 回复押金 1000 字）`
  return '（输入不超过 1000 字，按 1000 字包预扣）'
}
