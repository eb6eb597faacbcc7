import { namedCommentActions } from '../../comments/comments.ts'
import type { Endpoint } from '../../core/call.ts'
import { characterPage } from './character-page.ts'
import { creationActions } from './creation.ts'
import { portraitActions } from './portraits.ts'
import { styleActions } from './styles.ts'

export const characterCreator: Endpoint = {
  ...namedCommentActions('character'),
  ...characterPage,
  ...creationActions,
  ...portraitActions,
  ...styleActions,
}
