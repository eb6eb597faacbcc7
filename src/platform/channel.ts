import { callAll } from './callbacks'

/**
 * Lets a page and the page that opened it exchange events. Events that are sent before anybody listens are kept until
 * the first listener is added.
 */
export interface PageChannel {
  emit(name: string, payload?: unknown): void
  on(name: string, listener: (payload: any) => void): () => void
}

class ChannelEnd implements PageChannel {
  other!: ChannelEnd
  private listeners = new Map<string, Set<(payload: unknown) => void>>()
  private earlyMessages = new Map<string, unknown[]>()

  emit(name: string, payload?: unknown) {
    this.other.receive(name, payload)
  }

  on(name: string, listener: (payload: unknown) => void) {
    const listeners = this.listeners.get(name) ?? new Set()
    this.listeners.set(name, listeners.add(listener))
    const early = this.earlyMessages.get(name) ?? []
    this.earlyMessages.delete(name)
    for (const payload of early) callAll([listener], payload)
    return () => void listeners.delete(listener)
  }

  private receive(name: string, payload: unknown) {
    const listeners = this.listeners.get(name)
    if (listeners) callAll(listeners, payload)
    else this.earlyMessages.set(name, [...(this.earlyMessages.get(name) ?? []), payload])
  }
}

export function createChannel(): [opener: PageChannel, opened: PageChannel] {
  const opener = new ChannelEnd()
  const opened = new ChannelEnd()
  opener.other = opened
  opened.other = opener
  return [opener, opened]
}
