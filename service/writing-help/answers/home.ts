import { ok, type Call, type Endpoint } from '../../core/call.ts'
import { ideas } from '../seed/ideas.ts'

const ideaReply = ({ store, user }: Call) =>
  ok({ content: ideas[(user.id + (store.ideaTurns[user.id] ?? 0)) % ideas.length] })

export const home: Endpoint = {
  get_inspiration: ideaReply,
  refresh_inspiration: (call) => {
    const { ideaTurns } = call.store
    ideaTurns[call.user.id] = (ideaTurns[call.user.id] ?? 0) + 1
    return ideaReply(call)
  },
}
