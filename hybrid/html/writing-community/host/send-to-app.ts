/** Sends a message to the app around this page. Returns false if there is no app, as on the website. */
export function nativeLink(type: string, fields: object = {}): boolean {
  if (parent === window) return false
  parent.postMessage({ data: { source: 'gugu', version: 1, type, ...fields } }, location.origin)
  return true
}

/**
 * The writing community is a web app in an iframe. It sends messages to the app around it with this object. Other web
 * pages in the app get their own `GuguNative` from `hosted-page.js`.
 */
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
