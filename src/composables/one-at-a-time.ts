import type { Id } from '@/api/records/reply'

/** For each of them, however often it is tapped: what is on its way ends first. */
export function oneAtATime<Item extends { id: Id }>(act: (item: Item) => Promise<void>) {
  const busy = new Set<string>()
  return async (item: Item) => {
    const id = String(item.id)
    if (busy.has(id)) return
    busy.add(id)
    await act(item).finally(() => busy.delete(id))
  }
}
