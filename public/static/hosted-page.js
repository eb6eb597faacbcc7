/**
 * Lets the app and the web pages that it shows in an iframe exchange messages.
 *
 * On phones this script runs in every window before the scripts of the page. In the app's own window it only sets
 * `framedPagesAnswer`, by which the app knows that framed pages can reply.
 */
;(() => {
  if (window === top) window.framedPagesAnswer = true
  if (parent === window || parent !== top || window.GuguNative) return
  // Error pages are not announced to the app: neither those of the web view nor those that a broken server sends.
  const isFailure = performance.getEntriesByType('navigation')[0]?.responseStatus >= 500
  if (isFailure || !location.protocol.startsWith('http')) return

  const post = (message) => top.postMessage({ data: message }, '*')
  window.GuguNative = {
    postMessage(message) {
      try {
        post(typeof message === 'string' ? JSON.parse(message) : message)
        return true
      } catch {
        return false
      }
    },
  }

  addEventListener('message', ({ source, data }) => {
    if (source !== top) return
    if (data.type === 'hello' && document.body.hasChildNodes()) arrive()
    if (data.type === 'back') window.GuguH5?.back()
    if (data.type !== 'login') return
    const stored = ['token', 'user'].filter((key) => localStorage.getItem(key) !== null)
    for (const key of ['token', 'user'])
      if (data.token && data[key]) localStorage.setItem(key, data[key])
      else localStorage.removeItem(key)
    // The page has read the login when it started, so it is reloaded if the login changed.
    if (data.token ? data.reload : stored.length) location.reload()
  })

  const arrive = () => post({ type: 'arrived', canGoBack: window.navigation?.canGoBack ?? false })
  window.navigation?.addEventListener('currententrychange', arrive)
  addEventListener('DOMContentLoaded', () =>
    dispatchEvent(new CustomEvent('gugu:bridge-ready', { bubbles: true, cancelable: true })),
  )
  arrive()
})()
