import { isUnanswered, outcomeOf } from '@/api/answers'
import { address } from '@/api/call-builders'
import type { Login } from '@/api/records/user'
import type { ApiReply } from '@/api/records/reply'
import { accepted } from '@/api/replies'
import { requestClient } from '@/api/request-client'

/** What a reply brings along for a new login; undefined where it brings none. */
export function loginIn(reply: any): Login | undefined {
  const token = reply?.token || reply?.data?.token
  return token ? { token, user: reply.user ?? reply.data?.user } : undefined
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
    if (isUnanswered(outcome)) unanswered = username
    const mayHold = unanswered === username && !accepted(outcome)
    const login = mayHold && (await tryLogin(username, password))
    return login ? { code: 200, data: login } : request
  }
}
