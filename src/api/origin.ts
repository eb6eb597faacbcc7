/** Where the service lives, unless a test host takes its place. Some pictures and calls always keep to it. */
export const BUILT_IN_ORIGIN: string = import.meta.env.VITE_SERVICE_ORIGIN || location.origin
/** Where the website welcomes those who follow a shared link. */
export const SHARING_ORIGIN: string = import.meta.env.VITE_SHARING_ORIGIN || BUILT_IN_ORIGIN

/** Without a path, a user or a trailing slash. */
export const bareOrigin = /^https?:\/\/[a-z0-9.-]+(:\d{1,5})?$/i

/** A test host counts only as a bare origin: one with a path, a user or a trailing slash is ignored. */
export function chooseOrigin(testHost: string | undefined, builtIn: string) {
  const origin = testHost?.trim() ?? ''
  return bareOrigin.test(origin) ? origin : builtIn
}

export const SERVICE_ORIGIN = chooseOrigin(import.meta.env.VITE_TEST_HOST, BUILT_IN_ORIGIN)
export const API_BASE = `${SERVICE_ORIGIN}/api`
