import { expect, test } from 'vitest'
import { parseServiceJson, normalizeFields } from './reply-fields'

test('flags and counts that the service sends as text become numbers or booleans, but texts that a user may have typed stay text', () => {
  const typed = { title: '1', content: 'false', prompt: '0', total_words: '007', cost: '0.50', id: '1' }
  const told = { is_liked: '0', hasMore: 'true', on: 'false', reply_count: '0', status: '-1', ...typed }
  const meant = { is_liked: 0, hasMore: true, on: false, reply_count: 0, status: -1, ...typed }
  const reply = { data: { list: [told], locked: 'false' } }
  const read = { data: { list: [meant], locked: false } }
  expect(parseServiceJson(JSON.stringify(reply))).toEqual(read)
  expect(normalizeFields(reply)).toEqual(read)
})

test('texts that an author has typed into a novel template are never converted to numbers or booleans, whatever their fields are called', () => {
  const novel = { level: '3', template_data: { level: '3', is_hero: 'true' } }
  expect(normalizeFields(novel)).toEqual({ level: 3, template_data: { level: '3', is_hero: 'true' } })
})

test('empty entries are removed from lists of objects in a reply, except from `gutters`, where the position of each entry matters', () => {
  const rows = [null, { id: 1 }, null]
  const reply = { rows: [...rows], scores: [1, null], frame: { gutters: rows } }
  expect(normalizeFields(reply)).toEqual({ rows: [{ id: 1 }], scores: [1, null], frame: { gutters: rows } })
})
