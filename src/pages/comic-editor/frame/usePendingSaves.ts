import { onScopeDispose } from 'vue'

type Save = () => Promise<unknown>

/** What was changed a moment ago and is still to be sent. Whoever holds such changes joins with a way to send them now. */
export function usePendingSaves() {
  const saves = new Set<Save>()

  function join(save: Save) {
    saves.add(save)
    onScopeDispose(() => saves.delete(save))
  }
  /** Before another page opens, a preview begins or the editor is left. Never rejects. */
  const saveAll = () => Promise.allSettled([...saves].map((save) => save()))

  return { join, saveAll }
}
