import type { Messages } from './messages/useMessages'
import type { Typewriter } from './messages/useTypewriter'
import type { Session } from './session/useSession'
import type { CostQuestion } from './turn/useCostQuestion'
import type { Writing } from './turn/useWriting'

/** What everything stands on that happens in a chat. */
export interface ChatParts {
  session: Session
  messages: Messages
  typewriter: Typewriter
  writing: Writing
  cost: CostQuestion
}
