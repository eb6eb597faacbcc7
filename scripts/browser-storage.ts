/**
 * Gives unit tests the `localStorage` and `sessionStorage` of jsdom. Since version 25, Node has its own, which would
 * be used instead.
 */
const { jsdom } = globalThis as { jsdom?: { window: Window } }
if (jsdom)
  for (const name of ['localStorage', 'sessionStorage'] as const)
    Object.defineProperty(globalThis, name, { value: jsdom.window[name], configurable: true, writable: true })
