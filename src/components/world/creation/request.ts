import { answerIn, isUnanswered } from '@/api/answers'
import {
  cancelledText,
  containsAny,
  freeRetryText,
  generationNetworkWords,
  maybePaidText,
} from '@/api/failure-words'
import type { StillWanted } from '@/api/quote'
import type { ApiError, ApiReply } from '@/api/records/reply'
import { acceptedByCode, isBareStatus, recordIn, replyText } from '@/api/replies'
import { showAlert, showConfirm } from '@/shell/dialogs'
import { tellFailedRun } from '@/shell/failed-run'
import { offerWords, type CreationContext } from './useCreationContext'

/** Where something new is begun in a world, for as long as its drawer or a paid request lasts. */
export interface CreationPlace<Run extends string> {
  /** For everything that is paid for, and for what is said about it. */
  isOpen: StillWanted
  /** What is on its way, also while the drawer is closed. */
  runs: Record<Run, boolean>
  context: CreationContext
}

interface Request<Run extends string> {
  run: Run
  /** What is asked before anything else. */
  question?: string
  /** Compared with the balance before anything is sent. */
  price?: number
  send: (isWanted: StillWanted) => Promise<ApiReply>
  /** Also when the drawer has been closed meanwhile. False when it is not what was asked for. */
  take: (data: Record<string, any>) => boolean | void
  /** For a refusal without a reason. */
  refusedText: string
  /** It costs words, and nothing can be found of it when no answer has come. */
  isLosable?: boolean
  /** Of a refusal: the words do not suffice. */
  isShort?: (reply: ApiReply) => boolean
  /** What leads to more of them; a question of the drawer's own when left out. */
  shortText?: (reply: ApiReply) => string
}

export const isUnpaid = (reply: ApiReply | undefined) => Number(reply?.code) === 402
export const topUpText = (reply: ApiReply) => `${replyText(reply, '字包不足')}，是否前往充值？`

/** Why the service has not done something; `reply` may also be what a call has rejected with. */
export function reasonIn(reply: ApiReply | Error | undefined, refused: string, failed = '网络错误') {
  const text = replyText(reply as ApiReply, '')
  if (!(reply instanceof Error)) return text || refused
  if (containsAny(text.toLowerCase(), generationNetworkWords)) return freeRetryText
  return isBareStatus(text) ? failed : text || failed
}

/**
 * What the service itself has said, also by refusing a call. Where it has said nothing, or was never asked since the
 * price was declined, `text` takes the place of technical words.
 */
export function saidIn(outcome: ApiReply | ApiError, text: string): ApiReply {
  if (!(outcome instanceof Error)) return outcome as ApiReply
  const { response } = outcome as ApiError
  return (response && answerIn({ data: null, ...response })) || { msg: text }
}

let isAsking = false
async function isAgreed(question: string) {
  if (isAsking) return false
  isAsking = true
  const agreed = await showConfirm(question)
  isAsking = false
  return agreed
}

/**
 * Has the service make something for a new text, one of a kind at a time. It arrives also while the drawer is closed;
 * whoever has closed it reads no reasons. Resolves with whether it has come.
 */
export async function request<Run extends string>(
  place: CreationPlace<Run>,
  wanted: Request<Run>,
): Promise<boolean> {
  const { run, question, price, send, take, refusedText, isLosable, isShort = isUnpaid, shortText } = wanted
  const { isOpen, runs } = place
  if (runs[run] || (question && !(await isAgreed(question))) || !isOpen()) return false
  if (price && !(await place.context.hasWordsFor(price))) return false
  if (runs[run] || !isOpen()) return false

  runs[run] = true
  const reply: ApiReply = await send(isOpen).catch((failure) => failure)
  const hasCome = acceptedByCode(reply) && take(recordIn(reply.data ?? reply)) !== false
  runs[run] = false
  if (hasCome) return true

  const reason = acceptedByCode(reply) ? refusedText : reasonIn(reply, refusedText)
  const message = isLosable && isUnanswered(reply) ? maybePaidText : reason
  void tellFailedRun({
    message,
    isWanted: message === cancelledText ? isOpen : () => place.isOpen(),
    say: () => void (isShort(reply) ? offerWords(shortText?.(reply)) : showAlert(message)),
  })
  return false
}
