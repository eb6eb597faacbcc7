import { API_BASE } from '@/api'
import type { PurchaseKeywords } from '@/api/failure-keywords'
import { loginHeader } from '@/api/login-header'
import type { Id } from '@/api/records/reply'
import { request, type HttpRequest } from '@/platform/http'

/** One text is graded, or two versions of it are compared. */
export type JudgementKind = '审稿' | '智选'

/** A text whose versions the service keeps and judges. Every kind of text has an endpoint and words of its own. */
export interface VersionedText {
  /** The endpoint file. */
  file: string
  /** What names the text in a request. */
  idFields: () => Record<string, Id>
  actions: { list: string; compare: string }
  /** Which purchase a refused judgement leads to. */
  purchaseKeywords: Record<JudgementKind, PurchaseKeywords>
  /** A version that comes back takes the place of the stored text at once. */
  replacesStored?: boolean
  /** Told when a version has come back into the editor. */
  restoredMessage: string
  /** Says what a comparison is for. */
  compareText?: string
  /** On the button that brings back the better of two versions. */
  adoptText: string
  /** Follows the name of a judgement that cannot be read. */
  unreadableMessage: string
}

/** These endpoints are small ones of their own: nothing of `api` applies to them but the login. */
export const askHistory = (
  { file }: VersionedText,
  action: string,
  sent: Pick<HttpRequest, 'params' | 'data'>,
) => request({ url: `${API_BASE}/${file}?action=${action}`, headers: loginHeader(), ...sent })
