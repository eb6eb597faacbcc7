import { expect, test } from 'vitest'
import { parseReply, readFlags } from './flags'

test('yes and no count also as text, wherever they lie, and nothing that was typed changes', () => {
  const typed = { title: '1', content: 'false', prompt: '0' }
  const reply = { data: { list: [{ is_liked: '0', hasMore: 'true', ...typed }, null], locked: 'false' } }
  const read = { data: { list: [{ is_liked: 0, hasMore: true, ...typed }, null], locked: false } }
  expect(parseReply(JSON.stringify(reply))).toEqual(read)
  expect(readFlags(reply)).toEqual(read)
})
