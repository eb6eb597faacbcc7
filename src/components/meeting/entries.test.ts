import { expect, it } from 'vitest'
import { entriesIn } from './entries'

it.each([{ text: '灯灭了。', content: '' }, { text: null, content: '灯灭了。' }, { content: '灯灭了。' }])(
  'what is said is found in %j',
  (row) => expect(entriesIn([row])).toMatchObject([{ content: '灯灭了。' }]),
)
