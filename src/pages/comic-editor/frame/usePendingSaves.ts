import { onScopeDispose } from 'vue'

interface Holder {
  save: () => Promise<unknown>
  /** The service has all that was changed. */
  isSaved: () => boolean
}

/** What was changed a moment ago and is still to be sent. Whoever holds such changes joins with a way to send them now. */
export function usePendingSaves() {
  const holders = new Set<Holder>()

  function register(save: Holder['save'], isSaved: Holder['isSaved']) {
    const holder = { save, isSaved }
    holders.add(holder)
    onScopeDispose(() => holders.delete(holder))
  }
  /**
   * Before another page opens, a preview begins or the editor is left. Resolves with whether the service has taken
   * everything; never rejects.
   */
  async function saveAll() {
    await Promise.allSettled([...holders].map(({ save }) => save()))
    return [...holders].every(({ isSaved }) => isSaved())
  }

  return { register, saveAll }
}

export type PendingSaves = ReturnType<typeof usePendingSaves>
