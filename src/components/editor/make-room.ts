import { keepUnsaved } from '@/composables/useUnsaved'
import type { Draft } from './useDraft'

const mostTexts = 100

/**
 * The texts that were replaced in a work opened long ago give way when another one opens: a full device could keep no
 * new words. Unsaved ones stay.
 */
export function makeRoom(kind: string, id: string) {
  const order = keepUnsaved<string[]>(`${kind}_order`, '', () => null)
  const ids = [id, ...(order.read() ?? []).filter((other) => other !== id)]
  for (const old of ids.splice(mostTexts)) {
    const kept = keepUnsaved<Draft<unknown>>(kind, old, () => null)
    const current = kept.read()?.current
    kept.stop(current ? { current, setAside: [], wasWriting: false } : null)
  }
  order.stop(ids)
}
