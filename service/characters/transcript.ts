import { crc32, deflateSync } from 'node:zlib'
import { timeText } from '../core/times.ts'
import type { ChatMessageRow } from './rows.ts'

export const writeTranscript = (messages: ChatMessageRow[], name: string) =>
  messages
    .map(({ role, type, content, created_at }) => {
      const text = type === 'image' ? '[图片]' : content
      return `[${timeText(created_at * 1000)}] ${role === 'user' ? '我' : name}：${text}`
    })
    .join('\n')

const width = 750
const rowHeight = 120
const paper = [248, 249, 250]
const bubbles = {
  user: { from: 200, colour: [255, 107, 53] },
  character: { from: 30, colour: [255, 255, 255] },
}

/** Draws an empty bubble for each message, without its text. Returns a PNG image in Base64. */
export function paintTranscript(messages: ChatMessageRow[]) {
  const lines = messages.flatMap(({ role }) => {
    const { from, colour } = bubbles[role]
    const line = (inside: boolean) =>
      Buffer.from([
        0,
        ...Array.from({ length: width }, (_, x) =>
          inside && x >= from && x < from + 520 ? colour : paper,
        ).flat(),
      ])
    return Array.from({ length: rowHeight }, (_, y) => line(y >= 20 && y < 100))
  })
  const head = Buffer.alloc(13)
  head.writeUInt32BE(width, 0)
  head.writeUInt32BE(lines.length, 4)
  head.set([8, 2], 8)
  const signature = Buffer.from([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a])
  const parts = [chunk('IHDR', head), chunk('IDAT', deflateSync(Buffer.concat(lines))), chunk('IEND')]
  return Buffer.concat([signature, ...parts]).toString('base64')
}

function chunk(type: string, data = Buffer.alloc(0)) {
  const named = Buffer.concat([Buffer.from(type), data])
  const [length, check] = [Buffer.alloc(4), Buffer.alloc(4)]
  length.writeUInt32BE(data.length)
  check.writeUInt32BE(crc32(named))
  return Buffer.concat([length, named, check])
}
