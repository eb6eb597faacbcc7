import type { ChatImage } from '@/api/records/chat'
import type { Id } from '@/api/records/reply'

/** What the user says: words, or a picture with or without them. */
export interface ChatTurn {
  type: 'text' | 'image'
  /** Of a picture its address. */
  content: string
  extra?: ChatImage
}

/** The same words may have been said before: only what follows `after` can be this turn. */
export interface SentTurn extends ChatTurn {
  after?: Id
}

/** A picture that the service has taken, and that goes with the next turn. */
export interface PendingImage {
  url: string
  thumbnail: string
}

export const noCaption = '[用户发送了一张图片]'

/** Undefined when there is nothing to say. */
export function turnOf(text: string, image: PendingImage | undefined): ChatTurn | undefined {
  const words = text.trim()
  if (!image) return words ? { type: 'text', content: words } : undefined
  const extra = { image_url: image.url, thumb_url: image.thumbnail, caption: words || noCaption }
  return { type: 'image', content: image.url, extra }
}

/** What was written and chosen for it. */
export function partsOf({ type, content, extra }: ChatTurn): { text: string; image?: PendingImage } {
  if (type === 'text') return { text: content }
  const { caption = '', thumb_url = content } = extra ?? {}
  return { text: caption === noCaption ? '' : caption, image: { url: content, thumbnail: thumb_url } }
}
