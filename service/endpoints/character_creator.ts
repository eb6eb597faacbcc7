import type { Endpoint } from '../call.ts'
import { namedCommentActions } from '../comments.ts'

export const characterCreator: Endpoint = {
  ...namedCommentActions('character'),
}
