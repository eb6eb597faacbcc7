import { onScopeDispose, type Ref } from 'vue'

export interface BridgeMessage {
  type?: string
  color?: unknown
  topColor?: unknown
  canGoBack?: boolean
  /** Of the writing community. */
  editorial?: unknown
  target?: unknown
  userId?: unknown
  url?: unknown
}

function parsed(message: unknown): unknown {
  if (typeof message !== 'string') return message
  try {
    return JSON.parse(message)
  } catch {
    return { type: message }
  }
}

/** Pages post one message or a list, bare or wrapped in `data`, as records or as JSON text. */
export function readMessages(posted: unknown): BridgeMessage[] {
  return [posted]
    .flat()
    .map(parsed)
    .map((message: any) => parsed(message && !message.type && message.data ? message.data : message))
    .filter(
      (message: any) =>
        message !== null && typeof message === 'object' && [undefined, null, 'gugu'].includes(message.source),
    ) as BridgeMessage[]
}

/** Talks with the page in a frame, and with no other. What only some may hear is sent to their origin. */
export function useBridge(
  frame: Readonly<Ref<Pick<HTMLIFrameElement, 'contentWindow'> | null>>,
  receive: (message: BridgeMessage, origin: string) => void,
) {
  function onMessage({ source, origin, data }: MessageEvent) {
    if (source && source === frame.value?.contentWindow)
      readMessages(data).forEach((message) => receive(message, origin))
  }
  addEventListener('message', onMessage)
  onScopeDispose(() => removeEventListener('message', onMessage))

  const send = (message: { type: string; [field: string]: unknown }, origin = '*') =>
    frame.value?.contentWindow?.postMessage(message, origin)
  return { send }
}
