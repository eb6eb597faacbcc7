import { loginHeader } from '@/api/login-header'
import { API_BASE } from '@/api/origin'
import type { ApiReply } from '@/api/records/reply'
import { readableReason } from '@/api/replies'
import { request } from '@/platform/http'
import { isRecord } from '@/platform/json'

export type YouthModeRequest = (method: 'GET' | 'POST', action: string, body?: object) => Promise<ApiReply>

/**
 * Sends a request of youth mode. These requests run in the background, so they do not use `api`: no loading indicator
 * appears, and an expired login does not open the login page.
 *
 * Always resolves. If there is no valid reply, the code is -1.
 */
export const minorModeRequest: YouthModeRequest = async (method, action, body) => {
  try {
    const { status, data } = await request({
      url: `${API_BASE}/minor_mode.php?action=${action}`,
      method,
      headers: { 'Content-Type': 'application/json', ...loginHeader() },
      data: body,
      timeout: 20_000,
    })
    if (status >= 200 && status < 300) {
      if (isRecord(data)) return data
      // An empty reply or the login page of a public Wi-Fi must not count as a success.
      throw new Error()
    }
    // Refusals contain a reason for the user. Server errors contain only technical text, which is replaced by the
    // HTTP status.
    const reason = status < 500 && readableReason(data)
    return { code: status, msg: reason || `HTTP ${status}`, data: null }
  } catch (error) {
    return { code: -1, msg: (error as Error).message || '网络请求失败', data: null }
  }
}
