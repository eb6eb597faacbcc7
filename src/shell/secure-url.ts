import { SERVICE_ORIGIN } from '@/api/origin'
import { parseUrl } from '@/platform/address'

const thisMachine = /^http:\/\/(localhost|127\.0\.0\.1)(:\d+)?$/

/**
 * The address of a web page where users pay or sign: it is opened over a safe line only. In development the service is
 * on this machine.
 */
export function secureUrl(address: unknown): string | undefined {
  const text = String(address ?? '').trim()
  const url = parseUrl(text)
  if (!url) return undefined
  const isOwnMachine = thisMachine.test(SERVICE_ORIGIN) && url.origin === SERVICE_ORIGIN
  return isOwnMachine || /^https:\/\//i.test(text) ? text : undefined
}
