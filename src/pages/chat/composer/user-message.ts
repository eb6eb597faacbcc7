import type { ChatImage } from '@/api/records/chat'
import type { Id } from '@/api/records/reply'

/** A message of the user as it is sent: a text, or an image with an optional caption. */
export interface UserMessage {
  type: 'text' | 'image'
  /** The text, or the address of the image. */
  content: string
  extra?: ChatImage
}

/** A message that was sent and not yet answered. */
export interface PendingMessage extends UserMessage {
  /** The id of the message before this one. It distinguishes this message from an earlier one with the same text. */
  after?: Id
}

/** An image that was uploaded and will be sent with the next message. */
export interface DraftImage {
  url: string
  thumbnail: string
}

/** Sent as the caption of an image without a text. The chat does not show it, but copying the message copies it. */
export const placeholderCaption = '[用户发送了一张图片]'

export function toUserMessage(text: string, image: DraftImage | undefined): UserMessage | undefined {
  const trimmed = text.trim()
  if (!image) return trimmed ? { type: 'text', content: trimmed } : undefined
  const extra = {
    image_url: image.url,
    thumb_url: image.thumbnail,
    caption: trimmed || placeholderCaption,
  }
  return { type: 'image', content: image.url, extra }
}

/**
 * Splits a message into the text and the image from which it was made, for example to put an unsent message back into
 * the input field.
 */
export function toDraftParts({ type, content, extra }: UserMessage): { text: string; image?: DraftImage } {
  if (type === 'text') return { text: content }
  const { caption = '', thumb_url = content } = extra ?? {}
  return {
    text: caption === placeholderCaption ? '' : caption,
    image: { url: content, thumbnail: thumb_url },
  }
}
