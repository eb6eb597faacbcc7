import { onScopeDispose } from 'vue'
import { callAll } from './callbacks'

export interface UnreadCountUpdate {
  /** null when the count is not known until the next poll. */
  count: number | null
  prevCount?: number
  hasNew?: boolean
}

/** Every app-wide event with its payload. */
export interface AppEvents {
  loginSuccess: void
  'user:logout': void
  /** By the service, not by the user, who may come back to everything as it was. */
  loginEnded: void
  globalUnreadCountUpdate: UnreadCountUpdate
  'update-error': { message: string }
  /** Its page may be another one than that which asked for it. */
  worldStoryCreated: { worldId: number | string; storyId?: number | string }
}

type Listener<K extends keyof AppEvents> = (payload: AppEvents[K]) => void
const listeners: { [K in keyof AppEvents]?: Set<Listener<K>> } = {}

export function emitAppEvent<K extends keyof AppEvents>(
  name: K,
  ...[payload]: AppEvents[K] extends void ? [] : [payload: AppEvents[K]]
) {
  callAll((listeners[name] ?? []) as Set<Listener<K>>, payload as AppEvents[K])
}

/** Returns the way to stop listening. */
export function listenAppEvent<K extends keyof AppEvents>(name: K, listener: Listener<K>) {
  const set = ((listeners[name] as Set<Listener<K>> | undefined) ??= new Set() as never) as Set<Listener<K>>
  set.add(listener)
  return () => void set.delete(listener)
}

/** Inside a component or composable: ends with it. */
export function onAppEvent<K extends keyof AppEvents>(name: K, listener: Listener<K>) {
  onScopeDispose(listenAppEvent(name, listener))
}
