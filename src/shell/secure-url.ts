import { SERVICE_ORIGIN } from '@/api/origin'
import { parseUrl } from '@/platform/address'

const thisMachine = /^http:\/\/(localhost|127\.0\.0\.1)(:\d+)?$/

/**
 * Returns the address of a web page on which users pay or sign a contract, or undefined if it does not use https.
 * Plain http is only allowed in development, where the service runs on the same machine.
 */
export function secureUrl(address: unknown): string | undefined {
  const text = String(address ?? '').trim()
  const url = parseUrl(text)
  if (!url) return undefined
  const isOwnMachine = thisMachine.test(SERVICE_ORIGIN) && url.origin === SERVICE_ORIGIN
  return isOwnMachine || /^https:\/\//i.test(text) ? text : undefined
}
