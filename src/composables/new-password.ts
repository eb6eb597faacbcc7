import { isUndecided, outcomeOf } from '@/api/answers'
import { address, seconds } from '@/api/call-builders'
import type { Login, User } from '@/api/records/user'
import type { ApiReply } from '@/api/records/reply'
import { accepted, recordIn } from '@/api/replies'
import { requestClient } from '@/api/request-client'
import { userIn } from '@/shell/session'

/** Before anything is kept of their login. */
const askUser = (token: string) =>
  requestClient
    .get(address('index.php', 'get_user_info'), {
      headers: { Authorization: `Bearer ${token}` },
      ...seconds(10),
    })
    .then(userIn, () => undefined)

/** What a reply brings along for a new login; undefined where it brings none. One without its user is completed. */
export async function loginIn(reply: any): Promise<Login | undefined> {
  const token = reply?.token || reply?.data?.token
  if (!token) return undefined
  const user = recordIn<Partial<User>>(reply.user ?? reply.data?.user)
  return { token, user: Object.keys(user).length ? user : await askUser(token) }
}

/** Past the service client, for which a wrong password would be a login that has ended. */
const tryLogin = (username: string, password: string) =>
  requestClient.post(address('index.php', 'login'), { username, password }).then(loginIn, () => undefined)

/**
 * Sends what gives an account its password. When the answer is lost the account may have it all the same, and the next
 * attempt would be refused: whoever can sign in with that password has it.
 */
export function passwordSender() {
  let unanswered = ''
  return async (username: string, password: string, request: Promise<ApiReply>): Promise<ApiReply> => {
    const outcome = await outcomeOf(request)
    if (isUndecided(outcome)) unanswered = username
    const mayHold = unanswered === username && !accepted(outcome)
    const login = mayHold && (await tryLogin(username, password))
    return login ? { code: 200, data: login } : request
  }
}
