import { request } from '@/platform/http'
import { loginHeader } from './login-header'
import { API_BASE } from './origin'
import { longestWait } from './request-client'

/**
 * What costs words and goes past the client, with nothing of it but the login. The service may take minutes, and its
 * price also from whoever has stopped waiting.
 */
export const requestPaid = (address: string, data: unknown, timeout = longestWait) =>
  request({ url: `${API_BASE}/${address}`, method: 'POST', headers: loginHeader(), data, timeout })
