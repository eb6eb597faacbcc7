import { effectScope, ref } from 'vue'
import { describe, expect, it, vi } from 'vitest'
import { urlWithAppMarker } from './url-with-app-marker'
import { parseHeaderColor } from './header-color'
import { readMessages, useBridge } from '../useBridge'

it.each([
  ['https://a.example/x', 'https://a.example/x?h5id=app'],
  ['HTTPS://a.example/x?y=%2F', 'https://a.example/x?y=%2F&h5id=app'],
  ['https://a.example/x?h5id=web', 'https://a.example/x?h5id=web'],
  ['https://a.example/x#part', 'https://a.example/x?h5id=app#part'],
  ['https://a.example/#/rank?top=1', 'https://a.example/#/rank?top=1&h5id=app'],
  ['javascript:alert(1)//https://a.example', undefined],
  ['data:text/html,x', undefined],
  ['//a.example', undefined],
  ['/static/x.html', undefined],
  ['https://', undefined],
  [undefined, undefined],
])(
  'the app adds h5id=app to links to web pages, so that these recognise the app, and refuses all other links: for %s, the result is %s',
  (url, shown) => expect(urlWithAppMarker(url)?.href).toBe(shown),
)

describe('messages from a web page in an iframe', () => {
  it.each([
    ['a message can be plain text', 'close', ['close']],
    ['a message can be JSON text', '{"type":"ready","source":"gugu"}', ['ready']],
    [
      'several messages can arrive as a list of objects, each with a message in its field `data`',
      [{ data: { type: 'ready' } }, { data: '{"type":"close"}' }],
      ['ready', 'close'],
    ],
    [
      'a message with an unknown value in its field `source` is ignored',
      { type: 'close', source: 'other' },
      [],
    ],
    ['an empty message is ignored', null, []],
  ])('%s', (_, posted, types) => expect(readMessages(posted).map(({ type }) => type)).toEqual(types))

  it('a message from any other window is ignored', () => {
    const receive = vi.fn()
    const scope = effectScope()
    scope.run(() => useBridge(ref({ contentWindow: window }), receive))
    const post = (source: Window | null) =>
      dispatchEvent(new MessageEvent('message', { source, origin: 'https://a.example', data: 'close' }))

    post(null)
    expect(receive).not.toHaveBeenCalled()
    post(window)
    expect(receive).toHaveBeenCalledExactlyOnceWith({ type: 'close' }, 'https://a.example')
    scope.stop()
    post(window)
    expect(receive).toHaveBeenCalledOnce()
  })
})

it.each([
  ['#000', { background: '#000000', textTone: 'light' }],
  [' #f6f0e9 ', { background: '#f6f0e9', textTone: 'dark' }],
  ['red', undefined],
  ['#12345', undefined],
  [undefined, undefined],
])(
  'a web page can choose the colour of the header above it, but an invalid colour is ignored: for "%s", the result is %o',
  (color, strip) => expect(parseHeaderColor(color)).toEqual(strip),
)
