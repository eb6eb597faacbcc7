import { creationRefusalWords } from '@/api/failure-words'
import type { StillWanted } from '@/api/quote'
import { tellFailedRun } from '@/shell/failed-run'

/** Tells why the service has written or drawn nothing for the world; a prefix may say what has failed. */
export const failureTeller =
  (isWanted: StillWanted, show: (text: string) => void) =>
  (message: string, prefix = '') =>
    tellFailedRun({ message, words: creationRefusalWords, isWanted, say: () => show(prefix + message) })
