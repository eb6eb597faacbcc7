import { API_BASE } from '@/api'
import { serviceReply, isServiceReply, mayBeCharged } from '@/api/outcomes'
import { loginHeader } from '@/api/login-header'
import type { Id } from '@/api/records/reply'
import { listOrEmpty, recordOrEmpty, replyText } from '@/api/replies'
import { queryText, type QueryValues } from '@/platform/address'
import { request, type HttpReply } from '@/platform/http'
import type { AssistantSource } from './results/sources'

/** The chapter or short story for which the assistant works. */
export type AssistantScope = { chapter_id: Id } | { short_novel_id: Id }

export interface AssistantQuote {
  key: string
  /** With "actual", the credits are only reserved: the final price depends on the length of the result. */
  billing: string
  /** The price in credits. */
  price_words: number
  balance: number
  chapter_count?: number
}

export interface AssistantBilling {
  reserved_words: number
  charged_words: number
  /** The length of the result. Unlike the two fields above, this is not a number of credits. */
  actual_words?: number
}

export interface AssistantResult {
  text?: string
  /** The advice as cards, if the service has divided it. Read this field with `parseResultCards`. */
  cards?: unknown
  sources?: AssistantSource[]
  notice?: string
  selection?: { changed?: boolean } | null
  billing?: AssistantBilling
}

export interface JobStatus {
  /**
   * `quote` means that the job has not begun, `ready` and `failed` that it has ended. With any other state it may still
   * be running.
   */
  state?: string
  /** Only sent with `ready`. */
  result?: AssistantResult
}

export interface AssistantHistory {
  history: (Omit<AssistantResult, 'text'> & {
    quote_key: string
    operation: string
    result_text: string
    finished_at: string
  })[]
  /** Earlier drafts of the text itself. The results of the assistant are in `history`. */
  versions: { id: Id; created_at: string }[]
  /**
   * The Chinese name of each tool, by the key of the tool. The name is the first text in the list; the others are not
   * used.
   */
  tools?: Record<string, string[]>
}

/** An earlier draft from `AssistantHistory.versions`, loaded with its text. */
export interface DraftVersion {
  body?: string
}

export class WorkbenchError extends Error {
  constructor(
    message: string | undefined,
    /** Whether the job may still be running or even be done, so that its result can be loaded later. */
    readonly canRecover: boolean,
    /** Missing if no reply has arrived. */
    readonly code?: number,
    /** True after a server error that leaves open whether the job has begun. */
    readonly mayHaveBegun = false,
  ) {
    super(message || '连接暂不可用，请重试')
  }
}

/**
 * Codes after which the service may still be working on a job. They mean a timeout, a gateway error or too much load.
 */
const interruptedCodes = [408, 502, 503, 504]

/**
 * Returns the `data` of a successful reply. Throws a `WorkbenchError` for any other reply. If the reply contains a
 * code, that code decides whether it is a success, since the HTTP status may differ.
 */
export function replyDataOrThrow(reply: Pick<HttpReply, 'status' | 'data'>): any {
  const body = serviceReply(reply)
  const code = Number(body?.code) || reply.status || 0
  if (code === 200 && body && 'data' in body) return body.data
  const reason = replyText(body, '')
  const lacksCredits = code === 503 && reason.includes('字包')
  const canRecover =
    !isServiceReply(reply) || code === 202 || (interruptedCodes.includes(code) && !lacksCredits)
  const refusal = { msg: reason, response: { status: Math.max(code, reply.status) } }
  throw new WorkbenchError(reason, canRecover, code, !lacksCredits && mayBeCharged(refusal))
}

/**
 * Sends a request of the writing assistant. These requests do not use `api`, because the assistant has its own way to
 * show prices and to recover lost results.
 */
export async function workbenchRequest<T = any>(
  action: string,
  query: QueryValues = {},
  body?: object,
  timeout = 95_000,
): Promise<T> {
  const reply = await request({
    url: `${API_BASE}/writing_workbench.php?${queryText({ action, ...query })}`,
    headers: loginHeader(),
    data: body,
    timeout,
  }).catch(() => {
    throw new WorkbenchError('', true)
  })
  return replyDataOrThrow(reply)
}

/**
 * Loads the earlier results of the assistant for a chapter or short story, and the earlier drafts of the text itself.
 */
export async function loadHistory(scope: AssistantScope, timeout?: number): Promise<AssistantHistory> {
  const reply = recordOrEmpty(await workbenchRequest('chapter', scope, undefined, timeout))
  return { ...reply, history: listOrEmpty(reply.history), versions: listOrEmpty(reply.versions) }
}
