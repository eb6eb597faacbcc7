/** Since version 25 Node has a storage of its own, which would stand in front of the browser's in unit tests. */
const { jsdom } = globalThis as { jsdom?: { window: Window } }
if (jsdom)
  for (const name of ['localStorage', 'sessionStorage'] as const)
    Object.defineProperty(globalThis, name, { value: jsdom.window[name], configurable: true, writable: true })
