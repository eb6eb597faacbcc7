import { onScopeDispose, type Ref } from 'vue'

export interface BridgeMessage {
  type?: string
  color?: unknown
  topColor?: unknown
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

/** Talks with the page in a frame: heard is only that frame, and only while it shows the given origin. */
export function useBridge(
  frame: Readonly<Ref<Pick<HTMLIFrameElement, 'contentWindow'> | null>>,
  origin: string,
  receive: (message: BridgeMessage) => void,
) {
  function onMessage({ source, origin: sender, data }: MessageEvent) {
    if (source && source === frame.value?.contentWindow && sender === origin)
      readMessages(data).forEach(receive)
  }
  addEventListener('message', onMessage)
  onScopeDispose(() => removeEventListener('message', onMessage))

  const send = (type: string, fields: object = {}) =>
    frame.value?.contentWindow?.postMessage({ source: 'gugu', version: 1, type, ...fields }, origin)
  return { send }
}
