import { sha256 } from '@noble/hashes/sha2.js'
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js'
import { getStorage, setStorage } from '@/platform/storage'
import { readUser } from '@/shell/session'
import type { VersionedText } from './versioned-text'

const mostKept = 20

/** The service gives a judgement once. On the device it opens again, so that nobody pays for the same one twice. */
export function paidJudgements<T>({ file, named }: Pick<VersionedText, 'file' | 'named'>) {
  const place = () => `judgements:${readUser()?.id ?? ''}`
  const read = () => getStorage<[about: string, judgement: T][]>(place()) || []
  /** A whole text as a name would take the device's room from what its author has not saved. */
  const nameOf = (about: string[]) => bytesToHex(sha256(utf8ToBytes(JSON.stringify([file, named(), about]))))

  return {
    find(about: string[]): T | undefined {
      const name = nameOf(about)
      return read().find(([other]) => other === name)?.[1]
    },
    keep(about: string[], judgement: T) {
      try {
        setStorage(place(), [[nameOf(about), judgement], ...read()].slice(0, mostKept))
      } catch {
        // A device without room keeps none.
      }
    },
  }
}
