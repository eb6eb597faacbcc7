/**
 * The app's end inside the web pages that it shows in a frame: phones run this file before any page's own scripts, the
 * app's included. Everywhere else it does nothing.
 */
;(() => {
  if (window === top) window.framedPagesAnswer = true
  if (parent === window || parent !== top || window.GuguNative) return
  // The web view's own picture of a failure is no page, nor is what a broken server sends in place of one.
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
    // What the page has read at its start no longer holds.
    if (data.token ? data.reload : stored.length) location.reload()
  })

  const arrive = () => post({ type: 'arrived', canGoBack: window.navigation?.canGoBack ?? false })
  window.navigation?.addEventListener('currententrychange', arrive)
  addEventListener('DOMContentLoaded', () =>
    dispatchEvent(new CustomEvent('gugu:bridge-ready', { bubbles: true, cancelable: true })),
  )
  arrive()
})()
