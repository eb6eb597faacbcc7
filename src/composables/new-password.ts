import { isOutcomeUnknown, outcomeOf } from '@/api/outcomes'
import { address, timeoutSeconds } from '@/api/call-builders'
import type { Login, User } from '@/api/records/user'
import type { ApiReply } from '@/api/records/reply'
import { isSuccess, recordOrEmpty } from '@/api/replies'
import { requestClient } from '@/api/request-client'
import { userIn } from '@/shell/session'

/** Loads the user of a new login. The login is not stored on the device yet, so its token is passed here. */
const loadUser = (token: string) =>
  requestClient
    .get(address('index.php', 'get_user_info'), {
      headers: { Authorization: `Bearer ${token}` },
      ...timeoutSeconds(10),
    })
    .then(userIn, () => undefined)

/**
 * Reads a new login from a reply. Returns undefined if the reply has no token. If the reply does not contain the
 * user, loads the user from the service.
 */
export async function readOrLoadLogin(reply: any): Promise<Login | undefined> {
  const token = reply?.token || reply?.data?.token
  if (!token) return undefined
  const user = recordOrEmpty<Partial<User>>(reply.user ?? reply.data?.user)
  return { token, user: Object.keys(user).length ? user : await loadUser(token) }
}

/**
 * Sends the login with `requestClient`. The usual service client would treat a refused login as an expired one, and
 * open the login page.
 */
const tryLogin = (username: string, password: string) =>
  requestClient
    .post(address('index.php', 'login'), { username, password })
    .then(readOrLoadLogin, () => undefined)

/**
 * Returns a function for requests that set an account's password, such as a registration.
 *
 * If the reply is lost, the password may be set all the same, and a retry would be refused. So we try to sign in with
 * it: if that works, the request counts as successful.
 */
export function passwordOutcomeChecker() {
  let unansweredUsername = ''
  return async (username: string, password: string, request: Promise<ApiReply>): Promise<ApiReply> => {
    const outcome = await outcomeOf(request)
    if (isOutcomeUnknown(outcome)) unansweredUsername = username
    const mayBeSet = unansweredUsername === username && !isSuccess(outcome)
    const login = mayBeSet && (await tryLogin(username, password))
    return login ? { code: 200, data: login } : request
  }
}
