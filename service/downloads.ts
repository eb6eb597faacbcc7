import { releasePackage } from './endpoints/version.ts'
import { sleep } from './streams.ts'

/** A file that arrives slowly enough to show its progress. */
export function slowDownload(type: string, bytes = releasePackage, parts = 24) {
  const size = Math.ceil(bytes.length / parts)
  let sent = 0
  const body = new ReadableStream<Uint8Array>({
    async pull(controller) {
      if (sent >= bytes.length) return controller.close()
      controller.enqueue(bytes.subarray(sent, (sent += size)))
      await sleep(40)
    },
  })
  return new Response(body, { headers: { 'Content-Type': type, 'Content-Length': String(bytes.length) } })
}
