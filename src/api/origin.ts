/**
 * The address of the service. A test build can send its calls to another address (`SERVICE_ORIGIN`), but some
 * pictures, the legal documents and the update check always come from this one.
 */
export const LIVE_SERVICE_ORIGIN: string = import.meta.env.VITE_SERVICE_ORIGIN || location.origin
/**
 * Invitation links begin with this address, and so do links to articles that users share for a daily task. Other
 * shared links begin with `WEBSITE_ORIGIN`.
 */
export const SHARING_ORIGIN: string = import.meta.env.VITE_SHARING_ORIGIN || LIVE_SERVICE_ORIGIN

/** Matches an address that has only a protocol, a host and a port, such as `http://10.0.0.7:8080`. */
export const originPattern = /^https?:\/\/[a-z0-9.-]+(:\d{1,5})?$/i

/**
 * Returns `testOrigin`, or `builtIn` if there is no valid test origin. An address with a path, a user name or a
 * trailing slash is not valid.
 */
export function chooseOrigin(testOrigin: string | undefined, builtIn: string) {
  const origin = testOrigin?.trim() ?? ''
  return originPattern.test(origin) ? origin : builtIn
}

export const SERVICE_ORIGIN = chooseOrigin(import.meta.env.VITE_TEST_HOST, LIVE_SERVICE_ORIGIN)
export const API_BASE = `${SERVICE_ORIGIN}/api`
