import { expect, it } from 'vitest'
import { parseEntries } from './entries'

it.each([{ text: '灯灭了。', content: '' }, { text: null, content: '灯灭了。' }, { content: '灯灭了。' }])(
  'reads the text of an entry from %j',
  (row) => expect(parseEntries([row])).toMatchObject([{ content: '灯灭了。' }]),
)
