import type { ApiReply } from './records/reply'

/** Most calls say 200, some say success, a few write the number as text. */
export const accepted = (reply: ApiReply | undefined | null) =>
  Number(reply?.code) === 200 || reply?.success === true

/** The service's own words for what it refused. */
export const replyText = (reply: ApiReply | undefined | null, fallback: string) =>
  String(reply?.msg || reply?.message || fallback)
