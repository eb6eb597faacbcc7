/** Tells the app around this page something. False where there is none. */
export function nativeLink(type: string, fields: object = {}): boolean {
  if (parent === window) return false
  parent.postMessage({ data: { source: 'gugu', version: 1, type, ...fields } }, location.origin)
  return true
}

export const GuguNative = {
  postMessage(message: unknown): boolean {
    try {
      const { type, ...fields } = typeof message === 'string' ? JSON.parse(message) : message
      return nativeLink(type, fields)
    } catch {
      return false
    }
  },
}
