import { useTimeoutFn } from '@vueuse/core'
import { onScopeDispose, shallowReactive } from 'vue'
import { onHide } from '@/platform/page-hooks'

/**
 * Saves what changes many times in a row once its author pauses, and at once when the page is hidden or left. A change
 * carries what it belongs to, so that it arrives there whatever is open by then:
 *
 *     const crops = useLateSaving(300, async ({ page, shot, crop }: CropChange) => {
 *       await saveCrop(shot.id, crop)
 *       shot.crop = crop
 *     })
 *     crops.saveLater(shot.id, { page, shot, crop })
 *     await crops.saveNow()
 *
 * When `save` rejects, the change stays and goes with the next ones. Each is an object of its own, not one that is
 * edited further.
 */
export function useLateSaving<Change>(pause: number, save: (change: Change) => Promise<unknown>) {
  /** By target. A change stays in it until `save` has resolved, or a newer one has taken its place. */
  const unsaved = shallowReactive(new Map<string, Change>())
  const underway = new Map<string, Promise<void>>()
  const { start, stop } = useTimeoutFn(() => void saveNow(), pause, { immediate: false })

  async function saveOne(target: string) {
    const change = unsaved.get(target)
    if (change === undefined) return
    try {
      await save(change)
      if (unsaved.get(target) === change) unsaved.delete(target)
    } catch {
      // It stays in `unsaved`.
    }
  }

  /** Each target has one request at a time: an older change that arrived last would undo the newer one. */
  function sendOne(target: string) {
    const before = underway.get(target)
    const sent = before ? before.then(() => saveOne(target)) : saveOne(target)
    underway.set(target, sent)
    void sent.then(() => underway.get(target) === sent && underway.delete(target))
  }

  /** Resolves when all have been answered; what could not be saved is still in `unsaved`. */
  async function saveNow() {
    stop()
    for (const target of unsaved.keys()) sendOne(target)
    await Promise.all(underway.values())
  }

  onHide(() => void saveNow())
  onScopeDispose(() => void saveNow())

  return {
    unsaved: unsaved as ReadonlyMap<string, Change>,
    saveLater(target: string | number, change: Change) {
      unsaved.set(String(target), change)
      start()
    },
    saveNow,
    /** For a target that exists no more. */
    forget: (target: string | number) => void unsaved.delete(String(target)),
  }
}
