import { getStorage, setStorage } from '@/platform/storage'
import { digestOf } from '@/shell/digest'
import { readUser } from '@/shell/session'
import type { VersionedText } from './versioned-text'

const mostKept = 20

/** The service gives a judgement once. On the device it opens again, so that nobody pays for the same one twice. */
export function paidJudgements<T>({ file, idFields }: Pick<VersionedText, 'file' | 'idFields'>) {
  const place = () => `judgements:${readUser()?.id ?? ''}`
  const read = () => getStorage<[about: string, judgement: T][]>(place()) || []
  const nameOf = (about: string[]) => digestOf([file, idFields(), about])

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
