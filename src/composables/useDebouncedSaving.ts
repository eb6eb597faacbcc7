import { useTimeoutFn } from '@vueuse/core'
import { onScopeDispose, shallowReactive } from 'vue'
import { onHide } from '@/platform/page-hooks'

/**
 * Saves changes after a pause, for values that change many times in a row, such as a crop that is being dragged. They are
 * saved at once if the page is hidden or closed. Several targets can have unsaved changes at the same time:
 *
 *     const crops = useDebouncedSaving(300, async ({ page, shot, crop }: CropChange) => {
 *       await saveCrop(shot.id, crop)
 *       shot.crop = crop
 *     })
 *     crops.saveLater(shot.id, { page, shot, crop })
 *     await crops.saveNow()
 *
 * If `save` rejects, the change is sent again with the next one. Pass a new object with each change: an object that is
 * edited later may be saved half-edited.
 */
export function useDebouncedSaving<Change>(pauseMs: number, save: (change: Change) => Promise<unknown>) {
  /** The unsaved change of each target. */
  const unsaved = shallowReactive(new Map<string, Change>())
  /** The running request of each target. */
  const requests = new Map<string, Promise<void>>()
  const { start, stop } = useTimeoutFn(() => void saveNow(), pauseMs, { immediate: false })

  async function saveTarget(target: string) {
    const change = unsaved.get(target)
    if (change === undefined) return
    try {
      await save(change)
      if (unsaved.get(target) === change) unsaved.delete(target)
    } catch {
      // The change stays in `unsaved`, and is sent again with the next one.
    }
  }

  /** Waits for the running request of the target first. Otherwise the older change could arrive last and win. */
  function queueSave(target: string) {
    const previous = requests.get(target)
    const request = previous ? previous.then(() => saveTarget(target)) : saveTarget(target)
    requests.set(target, request)
    void request.then(() => requests.get(target) === request && requests.delete(target))
  }

  /** Resolves when all requests have ended. Changes that could not be saved are still in `unsaved`. */
  async function saveNow() {
    stop()
    for (const target of unsaved.keys()) queueSave(target)
    await Promise.all(requests.values())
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
    /** Drops the unsaved change of a deleted target. */
    forget: (target: string | number) => void unsaved.delete(String(target)),
  }
}
