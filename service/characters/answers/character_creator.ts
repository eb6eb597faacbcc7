import { namedCommentActions } from '../../comments/comments.ts'
import type { Call, Endpoint } from '../../core/call.ts'
import { awardPoints } from '../gugu/points.ts'
import { characterPage } from './character-page.ts'
import { creationActions } from './creation.ts'
import { portraitActions } from './portraits.ts'
import { styleActions } from './styles.ts'

const comments = namedCommentActions('character')

export const characterCreator: Endpoint = {
  ...comments,
  add_character_comment: (call: Call) => {
    const reply = comments.add_character_comment(call)
    awardPoints(call, Number(call.body.character_id), 'comment')
    return reply
  },
  ...characterPage,
  ...creationActions,
  ...portraitActions,
  ...styleActions,
}
