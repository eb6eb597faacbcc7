import { onScopeDispose } from 'vue'
import { callAll } from './callbacks'

export interface UnreadCountUpdate {
  /** null if the new count is unknown and has to be loaded from the service. */
  count: number | null
  prevCount?: number
  hasNew?: boolean
}

/** The events that any part of the app can send or listen to, with the type of their payload. */
export interface AppEvents {
  loginSuccess: void
  'user:logout': void
  /**
   * The login has expired, but the user did not log out (`user:logout`). After signing in again, the user expects to
   * find everything as it was.
   */
  loginExpired: void
  globalUnreadCountUpdate: UnreadCountUpdate
  /** Sent when the user has published a topic or a request for help, which are listed in the section 创作圈. */
  circlePostPublished: void
  'update-error': { message: string }
  /**
   * Sent when the service has created a story in a world. The user may have left the page with the form by then, so
   * each open page of a world listens.
   */
  worldStoryCreated: { worldId: number | string; storyId?: number | string }
  /** Sent when the user has added a public library to their private library. */
  publicLibraryJoined: void
  /** Sent when the user has removed a public library from their private library. */
  publicLibraryLeft: void
  /** Sent when the user has deleted one of their own worlds or characters, so that lists and feeds remove it. */
  creationDeleted: { kind: 'world' | 'character'; id: number | string }
}

type Listener<K extends keyof AppEvents> = (payload: AppEvents[K]) => void
const listeners: { [K in keyof AppEvents]?: Set<Listener<K>> } = {}

export function emitAppEvent<K extends keyof AppEvents>(
  name: K,
  ...[payload]: AppEvents[K] extends void ? [] : [payload: AppEvents[K]]
) {
  callAll((listeners[name] ?? []) as Set<Listener<K>>, payload as AppEvents[K])
}

/** For code outside of components. Returns a function that stops listening. */
export function listenAppEvent<K extends keyof AppEvents>(name: K, listener: Listener<K>) {
  const set = ((listeners[name] as Set<Listener<K>> | undefined) ??= new Set() as never) as Set<Listener<K>>
  set.add(listener)
  return () => void set.delete(listener)
}

/** Listens until the component that calls this is unmounted. */
export function onAppEvent<K extends keyof AppEvents>(name: K, listener: Listener<K>) {
  onScopeDispose(listenAppEvent(name, listener))
}
