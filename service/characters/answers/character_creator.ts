import { namedCommentActions } from '../../comments/comments.ts'
import type { Endpoint } from '../../core/call.ts'

export const characterCreator: Endpoint = {
  ...namedCommentActions('character'),
}
