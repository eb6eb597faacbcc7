import { API_BASE } from '@/api'
import { serviceReply, isServiceReply, mayBeCharged } from '@/api/outcomes'
import { loginHeader } from '@/api/login-header'
import type { Id } from '@/api/records/reply'
import { listOrEmpty, recordOrEmpty, replyText } from '@/api/replies'
import { queryText, type QueryValues } from '@/platform/address'
import { request, type HttpReply } from '@/platform/http'
import type { AssistantSource } from './results/sources'

/** Whose text the assistant works on. */
export type AssistantScope = { chapter_id: Id } | { short_novel_id: Id }

export interface AssistantQuote {
  key: string
  /** `actual`: held back now and settled by the words that come. */
  billing: string
  price_words: number
  balance: number
  chapter_count?: number
}

export interface AssistantBilling {
  reserved_words: number
  charged_words: number
  actual_words?: number
}

export interface AssistantResult {
  text?: string
  /** As the service has split them; read by `parseResultCards`. */
  cards?: unknown
  sources?: AssistantSource[]
  notice?: string
  selection?: { changed?: boolean } | null
  billing?: AssistantBilling
}

export interface AssistantHistory {
  history: (Omit<AssistantResult, 'text'> & {
    quote_key: string
    operation: string
    result_text: string
    finished_at: string
  })[]
  versions: { id: Id; created_at: string }[]
  /** Display names by tool; the first counts. */
  tools?: Record<string, string[]>
}

export class WorkbenchError extends Error {
  constructor(
    message: string | undefined,
    /** The job may be running or done: its result can be asked for later. */
    readonly canRecover: boolean,
    /** None when no reply came. */
    readonly code?: number,
    /** The service has failed, perhaps after it had begun the job. */
    readonly mayHaveBegun = false,
  ) {
    super(message || '连接暂不可用，请重试')
  }
}

const lostOnTheWay = [408, 502, 503, 504]

/** The reply's `data`, whatever its status; a refusal throws. */
export function judgeReply(reply: Pick<HttpReply, 'status' | 'data'>): any {
  const body = serviceReply(reply)
  const code = Number(body?.code) || reply.status || 0
  if (code === 200 && body && 'data' in body) return body.data
  const reason = replyText(body, '')
  const isBalance = code === 503 && reason.includes('字包')
  const canRecover = !isServiceReply(reply) || code === 202 || (lostOnTheWay.includes(code) && !isBalance)
  const refusal = { msg: reason, response: { status: Math.max(code, reply.status) } }
  throw new WorkbenchError(reason, canRecover, code, !isBalance && mayBeCharged(refusal))
}

/** The assistant has prices and jobs of its own: nothing of `api` applies to it but the login. */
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
  return judgeReply(reply)
}

/** What the assistant has made for a text so far, and the drafts of it. */
export async function readHistory(scope: AssistantScope, timeout?: number): Promise<AssistantHistory> {
  const reply = recordOrEmpty(await workbenchRequest('chapter', scope, undefined, timeout))
  return { ...reply, history: listOrEmpty(reply.history), versions: listOrEmpty(reply.versions) }
}
