import { onScopeDispose, type Ref } from 'vue'

export interface BridgeMessage {
  type?: string
  color?: unknown
  topColor?: unknown
  canGoBack?: boolean
  /** The fields from here on are only sent by the writing community, a web app that is shown in an iframe. */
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

/**
 * Reads what a page has posted: one message or a list of them. Each may be an object or JSON text, and may be wrapped
 * in an object with the field `data`.
 */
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

/**
 * Exchanges messages with the page in an iframe, and ignores those of all other windows. Pass an `origin` to `send`
 * if other sites must not read a message, such as one with the login.
 */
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
