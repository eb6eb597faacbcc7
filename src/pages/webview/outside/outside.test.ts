import { effectScope, ref } from 'vue'
import { describe, expect, it, vi } from 'vitest'
import { webAddress } from './hosted-address'
import { readStripColor } from './strip-color'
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
])('%s is shown as %s', (url, shown) => expect(webAddress(url)?.href).toBe(shown))

describe('messages of a hosted page', () => {
  it.each([
    ['bare text', 'close', ['close']],
    ['JSON text', '{"type":"ready","source":"gugu"}', ['ready']],
    ['a wrapped list', [{ data: { type: 'ready' } }, { data: '{"type":"close"}' }], ['ready', 'close']],
    ['another source', { type: 'close', source: 'other' }, []],
    ['nothing', null, []],
  ])('%s', (_, posted, types) => expect(readMessages(posted).map(({ type }) => type)).toEqual(types))

  it('count only from its own frame', () => {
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
  ['#000', { background: '#000000', text: 'light' }],
  [' #f6f0e9 ', { background: '#f6f0e9', text: 'dark' }],
  ['red', undefined],
  ['#12345', undefined],
  [undefined, undefined],
])('the strip takes the colour %s as %o', (color, strip) => expect(readStripColor(color)).toEqual(strip))
