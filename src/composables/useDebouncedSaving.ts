import { useTimeoutFn } from '@vueuse/core'
import { onScopeDispose, shallowReactive } from 'vue'
import { onHide } from '@/platform/page-hooks'

/**
 * Saves changes after a pause, for values that change many times in a row, such as a crop that is being dragged. They
 * are saved at once if the page is hidden or closed. Several items, such as the pictures (shots) of a comic page, can
 * have unsaved changes at the same time:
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
  /** The unsaved change of each item, by the item's id. */
  const unsavedChanges = shallowReactive(new Map<string, Change>())
  /** The running request of each item, by the item's id. */
  const requests = new Map<string, Promise<void>>()
  const { start, stop } = useTimeoutFn(() => void saveNow(), pauseMs, { immediate: false })

  async function saveItem(itemId: string) {
    const change = unsavedChanges.get(itemId)
    if (change === undefined) return
    try {
      await save(change)
      if (unsavedChanges.get(itemId) === change) unsavedChanges.delete(itemId)
    } catch {
      // The change stays in `unsavedChanges`, and is sent again with the next one.
    }
  }

  /**
   * Saves the change of an item. If a request for the same item is still running, waits for it first: if both ran at
   * the same time, the older change could arrive last and overwrite the newer one.
   */
  function queueSave(itemId: string) {
    const previous = requests.get(itemId)
    const request = previous ? previous.then(() => saveItem(itemId)) : saveItem(itemId)
    requests.set(itemId, request)
    void request.then(() => requests.get(itemId) === request && requests.delete(itemId))
  }

  /** Resolves when all requests have ended. Changes that could not be saved are still in `unsavedChanges`. */
  async function saveNow() {
    stop()
    for (const itemId of unsavedChanges.keys()) queueSave(itemId)
    await Promise.all(requests.values())
  }

  onHide(() => void saveNow())
  onScopeDispose(() => void saveNow())

  return {
    unsavedChanges: unsavedChanges as ReadonlyMap<string, Change>,
    saveLater(itemId: string | number, change: Change) {
      unsavedChanges.set(String(itemId), change)
      start()
    },
    saveNow,
    /** Drops the unsaved change of an item that was deleted. */
    forget: (itemId: string | number) => void unsavedChanges.delete(String(itemId)),
  }
}
