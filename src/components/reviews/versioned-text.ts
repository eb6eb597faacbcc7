import { API_BASE } from '@/api'
import type { PurchaseKeywords } from '@/api/failure-keywords'
import { loginHeader } from '@/api/login-header'
import type { Id } from '@/api/records/reply'
import { request, type HttpRequest } from '@/platform/http'

/** 审稿 is a review of one text, 智选 is a comparison of two versions. */
export type JudgementKind = '审稿' | '智选'

/**
 * The endpoints and messages for one kind of text: chapters or short stories. The service stores earlier versions of
 * these texts. AI can review a text or compare two versions.
 */
export interface VersionedTextRules {
  /** The file of the endpoint, such as `chapter_history_api.php`. */
  endpointFile: string
  /** The fields that identify the text in a request. */
  idFields: () => Record<string, Id>
  actions: { list: string; compare: string }
  /** Words in a refusal which show that credits or a membership are missing. */
  purchaseKeywords: Record<JudgementKind, PurchaseKeywords>
  /**
   * Set this if the service stores a restored version as the current text at once. Otherwise the user still has to
   * save it. The value is the key with which the page calls `saveInOrder`.
   */
  restoredTextKey?: string
  restoredMessage: string
  /** Explains to the user what a comparison is good for. */
  comparisonIntro?: string
  /** The label of the button below a comparison of two versions. It adopts the version that the user has selected. */
  adoptLabel: string
  /**
   * The end of the error message if the service's reply contains no readable result. For example, 失败 (failed) is
   * added to 审稿 (review), so that the user reads 审稿失败.
   */
  unreadableEnding: string
}

/** Sends a request about the history of a text. These endpoints are not part of `api`, but need the same login. */
export const requestHistory = (
  { endpointFile }: VersionedTextRules,
  action: string,
  requestFields: Pick<HttpRequest, 'params' | 'data'>,
) =>
  request({ url: `${API_BASE}/${endpointFile}?action=${action}`, headers: loginHeader(), ...requestFields })
