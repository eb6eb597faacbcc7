import { releasePackage } from './answers/version.ts'
import type { OpenCall } from './call.ts'
import { sleep } from './streams.ts'

/** Sends a file so slowly that the app can show its progress. Without `bytes` it sends the app's update package. */
export function slowDownload(
  { cutAfter = Infinity }: Pick<OpenCall, 'cutAfter'>,
  type: string,
  bytes = releasePackage,
) {
  const size = Math.ceil(bytes.length / 24)
  let sent = 0
  const body = new ReadableStream<Uint8Array>({
    async pull(controller) {
      if (sent >= size * cutAfter) return controller.error(new Error('connection cut'))
      if (sent >= bytes.length) return controller.close()
      controller.enqueue(bytes.subarray(sent, (sent += size)))
      await sleep(40)
    },
  })
  return new Response(body, { headers: { 'Content-Type': type, 'Content-Length': String(bytes.length) } })
}
