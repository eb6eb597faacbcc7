import { loginHeader } from '@/api/login-header'
import { API_BASE } from '@/api/origin'
import type { ApiReply } from '@/api/records/reply'
import { readableReason } from '@/api/replies'
import { request } from '@/platform/http'
import { isRecord } from '@/platform/json'

export type MinorModeRequest = (method: 'GET' | 'POST', action: string, body?: object) => Promise<ApiReply>

/**
 * Past the service client: it runs beside the pages, so it shows no loading, and a login that has ended leaves a minor
 * where they are. Always resolves.
 */
export const minorModeRequest: MinorModeRequest = async (method, action, body) => {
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
      // Nothing, or a page from somebody else, is no yes.
      throw new Error()
    }
    // A refusal says why; a service that has failed says nothing to guardians.
    const reason = status < 500 && readableReason(data)
    return { code: status, msg: reason || `HTTP ${status}`, data: null }
  } catch (error) {
    return { code: -1, msg: (error as Error).message || '网络请求失败', data: null }
  }
}
