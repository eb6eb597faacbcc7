import type { Id } from '@/api/records/reply'

/** Wraps `act` so that further taps on the same item are ignored until its request has ended. */
export function oneAtATime<Item extends { id: Id }>(act: (item: Item) => Promise<void>) {
  const busyIds = new Set<string>()
  return async (item: Item) => {
    const id = String(item.id)
    if (busyIds.has(id)) return
    busyIds.add(id)
    await act(item).finally(() => busyIds.delete(id))
  }
}
