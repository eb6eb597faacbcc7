import { getStorage, setStorage } from '@/platform/storage'
import { digestOf } from '@/shell/digest'
import { readUser } from '@/shell/session'
import type { VersionedTextRules } from './versioned-text'

const maxStored = 40

/**
 * Stores paid reviews and comparisons on the device. The service returns each of them only once, so users would
 * otherwise have to pay again to read one a second time.
 */
export function judgementStore<T>({
  endpointFile,
  idFields,
}: Pick<VersionedTextRules, 'endpointFile' | 'idFields'>) {
  const storageKey = () => `judgements:${readUser()?.id ?? ''}`
  const read = () => getStorage<[key: string, judgement: T][]>(storageKey()) || []
  const digestKey = (judgedTexts: string[]) => digestOf([endpointFile, idFields(), judgedTexts])

  return {
    find(judgedTexts: string[]): T | undefined {
      const key = digestKey(judgedTexts)
      return read().find(([other]) => other === key)?.[1]
    },
    store(judgedTexts: string[], judgement: T) {
      const key = digestKey(judgedTexts)
      const others = read().filter(([other]) => other !== key)
      try {
        setStorage(storageKey(), [[key, judgement], ...others].slice(0, maxStored))
      } catch {
        // If the device is full, the result is not stored.
      }
    },
  }
}
