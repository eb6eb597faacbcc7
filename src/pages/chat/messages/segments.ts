/** A piece of a reply: what the character says, or what it does and what is to be seen. */
export interface ReplySegment {
  type: 'action' | 'speech'
  content: string
  /** The characters of the reply that are shown before it. */
  start: number
}

const marks = /(\*[^*]+\*|「[^」]+」)/
const quotes = /(「[^」]+」)/

const segment = (type: ReplySegment['type'], text: string) => {
  const content = text.trim()
  return content ? [{ type, content }] : []
}

/** Never empty: a reply of nothing but signs is said as it stands. */
export function segmentReplyText(text: string): ReplySegment[] {
  const found = text.split(marks).flatMap((piece, place) => {
    if (place % 2)
      return piece.startsWith('*') ? segment('action', piece.slice(1, -1)) : segment('speech', piece)
    // Words without a mark are said, until the first mark shows that this reply marks what is.
    return place ? segment('action', piece) : piece.split('\n').flatMap((line) => segment('speech', line))
  })
  let end = 0
  return (found.length ? found : [{ type: 'speech' as const, content: text }]).map((one) => {
    end += one.content.length
    return { ...one, start: end - one.content.length }
  })
}

/** What is said, with its 「…」 apart. */
export const splitQuotedSpeech = (text: string) =>
  text
    .split(quotes)
    .map((piece, place) => ({ text: piece, quote: place % 2 === 1 }))
    .filter((piece) => piece.text)
