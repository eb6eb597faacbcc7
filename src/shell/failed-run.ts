import { cancelledText, type PurchaseWords } from '@/api/failure-words'
import type { StillWanted } from '@/api/quote'
import { checkLogin } from './check-login'
import { promptForFailure } from './purchase-prompts'

interface FailedRun {
  message: string
  /** Which purchase the message may lead to. */
  words: PurchaseWords
  isWanted: StillWanted
  /** Tells what no other page or question tells already. */
  say: (message: string) => void
}

/**
 * A paid run has failed: its author hears of it once, by the login page when the login has ended, by the question of a
 * purchase, or in the words of the page. Whoever has left hears nothing. Resolves with the way it was told.
 */
export async function tellFailedRun({ message, words, isWanted, say }: FailedRun) {
  if (!isWanted()) return 'left'
  if (message !== cancelledText && !(await checkLogin())) return 'login'
  if (!isWanted()) return 'left'
  if (promptForFailure(message, words)) return 'purchase'
  say(message)
  return 'said'
}
