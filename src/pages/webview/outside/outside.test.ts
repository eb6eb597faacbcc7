import { effectScope, ref } from 'vue'
import { describe, expect, it, vi } from 'vitest'
import { urlWithAppMarker } from './url-with-app-marker'
import { parseHeaderColor } from './header-color'
import { readMessages, useBridge } from '../useBridge'

it.each([
  [
    'a web page that opens inside the app gets h5id=app in its address, by which it recognises the app',
    'https://a.example/x',
    'https://a.example/x?h5id=app',
  ],
  [
    'h5id=app, by which a web page recognises the app, is added after the other parameters of its address',
    'HTTPS://a.example/x?y=%2F',
    'https://a.example/x?y=%2F&h5id=app',
  ],
  [
    'if the address of a web page already has a value for h5id, the app does not change it',
    'https://a.example/x?h5id=web',
    'https://a.example/x?h5id=web',
  ],
  [
    'if the address of a web page names a section after a #, h5id=app is added before the #',
    'https://a.example/x#part',
    'https://a.example/x?h5id=app#part',
  ],
  [
    'if the address of a web page has its parameters after a #, h5id=app is added to these',
    'https://a.example/#/rank?top=1',
    'https://a.example/#/rank?top=1&h5id=app',
  ],
  [
    'a link that contains code is not opened as a web page',
    'javascript:alert(1)//https://a.example',
    undefined,
  ],
  ['a link that contains the whole page is not opened as a web page', 'data:text/html,x', undefined],
  ['a link that begins with // is not opened as a web page', '//a.example', undefined],
  ['a link without the name of a website is not opened as a web page', '/static/x.html', undefined],
  ['a link that ends after https:// is not opened as a web page', 'https://', undefined],
  ['a missing link is not opened as a web page', undefined, undefined],
])('%s', (_, url, shown) => expect(urlWithAppMarker(url)?.href).toBe(shown))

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
