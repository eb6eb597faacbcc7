import { API_BASE } from '@/api'
import { loginHeader } from '@/api/login-header'
import type { Id } from '@/api/records/reply'
import type { ComparedVersions } from '@/components/reviews/useVersionCompare'
import { request, type HttpRequest } from '@/platform/http'

/** The history has a small endpoint of its own: nothing of `api` applies to it but the login. */
export const askHistory = (action: string, sent: Pick<HttpRequest, 'params' | 'data'>) =>
  request({ url: `${API_BASE}/chapter_history_api.php?action=${action}`, headers: loginHeader(), ...sent })

/** Paid questions: what the service says to them is read whatever its status. */
export const askForReview = async (chapter_id: Id, content: string) =>
  (await askHistory('ai_review', { data: { chapter_id, content } })).data

export const askForComparison = async (chapter_id: Id, versions: ComparedVersions) =>
  (await askHistory('ai_compare_versions', { data: { chapter_id, ...versions } })).data
