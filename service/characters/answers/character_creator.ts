import { namedCommentActions } from '../../comments/comments.ts'
import type { Endpoint } from '../../core/call.ts'
import { styleActions } from './styles.ts'

export const characterCreator: Endpoint = {
  ...namedCommentActions('character'),
  ...styleActions,
}
