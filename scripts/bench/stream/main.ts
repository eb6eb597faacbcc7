import { linesOf, readEvents } from '../../../src/api/streams/stream-events'

const text = '渡口的守灯人每晚点亮一盏不属于任何船的灯，直到天亮。'
const line = `data: ${JSON.stringify({ content: text })}\n\n`
const body = new TextEncoder().encode(line.repeat(10_000))

/** Splits the stream as a network does: a part can end in the middle of a Chinese character. */
async function* parts(size = 4096) {
  for (let start = 0; start < body.length; start += size) yield body.subarray(start, start + size)
}

const open = () => readEvents(linesOf(parts()), { endsAtDone: true })
const events = open()

Object.assign(window, {
  async timeStream() {
    const start = performance.now()
    let read = 0
    for await (const { content } of open()) if (content === text) read++
    return { time: performance.now() - start, read }
  },
  async readOn(count: number) {
    for (; count > 0; count--) if ((await events.next()).done) throw new Error('The stream is over')
  },
})
