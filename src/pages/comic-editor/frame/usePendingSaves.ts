import { onScopeDispose } from 'vue'

interface Saver {
  save: () => Promise<unknown>
  isSaved: () => boolean
}

/**
 * Collects the unsaved changes of the editor, such as frames, crops and texts. Each part that saves its changes after
 * a pause calls `register`, so that `saveAll` can save them at once.
 */
export function usePendingSaves() {
  const savers = new Set<Saver>()

  function register(save: Saver['save'], isSaved: Saver['isSaved']) {
    const saver = { save, isSaved }
    savers.add(saver)
    onScopeDispose(() => savers.delete(saver))
  }
  /**
   * Saves all changes at once: before another page opens, before a preview, before the comic is published or
   * exported, and when the user leaves the editor. Resolves with true if everything is saved, and never rejects.
   */
  async function saveAll() {
    await Promise.allSettled([...savers].map(({ save }) => save()))
    return [...savers].every(({ isSaved }) => isSaved())
  }

  return { register, saveAll }
}

export type PendingSaves = ReturnType<typeof usePendingSaves>
