import { expect, it } from 'vitest'
import { parseEntries } from './entries'

it.each([{ text: '灯灭了。', content: '' }, { text: null, content: '灯灭了。' }, { content: '灯灭了。' }])(
  'the text of a message in a meeting of characters is read from `text` or `content`: %j',
  (row) => expect(parseEntries([row])).toMatchObject([{ content: '灯灭了。' }]),
)
