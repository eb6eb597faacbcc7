/** A part of a reply: something that the character says, or an action or a description of the scene. */
export interface ReplySegment {
  type: 'action' | 'speech'
  content: string
  /** The total length of the segments before this one. */
  start: number
}

const markedTextPattern = /(\*[^*]+\*|「[^」]+」)/
const quotePattern = /(「[^」]+」)/

const createSegment = (type: ReplySegment['type'], text: string) => {
  const content = text.trim()
  return content ? [{ type, content }] : []
}

/**
 * Splits a reply into segments: *…* is an action, 「…」 is speech. Text before the first mark is speech, with one segment
 * for each line. Any other text is an action.
 */
export function segmentReplyText(text: string): ReplySegment[] {
  // The pattern has a capturing group, so `split` also returns the marked pieces (*…* and 「…」), at the odd indexes.
  const segments = text.split(markedTextPattern).flatMap((piece, index) => {
    if (index % 2)
      return piece.startsWith('*')
        ? createSegment('action', piece.slice(1, -1))
        : createSegment('speech', piece)
    return index
      ? createSegment('action', piece)
      : piece.split('\n').flatMap((line) => createSegment('speech', line))
  })
  // A reply that contains no text besides its marks, such as `* *`, is shown as it is.
  let end = 0
  return (segments.length ? segments : [{ type: 'speech' as const, content: text }]).map((one) => {
    end += one.content.length
    return { ...one, start: end - one.content.length }
  })
}

/** Splits speech into its 「…」 quotes and the text around them. */
export const splitQuotedSpeech = (text: string) =>
  text
    .split(quotePattern)
    .map((piece, index) => ({ text: piece, isQuote: index % 2 === 1 }))
    .filter((piece) => piece.text)
