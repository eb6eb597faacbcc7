import type { CostQuestion } from './composer/useCostQuestion'
import type { Draft } from './composer/useDraft'
import type { Messages } from './messages/useMessages'
import type { Typewriter } from './messages/useTypewriter'
import type { Session } from './session/useSession'

/** The parts of the chat state that `useSending`, `useRephrasing` and `useDeletion` need. */
export interface ChatParts {
  session: Session
  messages: Messages
  typewriter: Typewriter
  draft: Draft
  costQuestion: CostQuestion
}
