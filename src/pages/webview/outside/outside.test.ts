import { effectScope, ref } from 'vue'
import { describe, expect, it, vi } from 'vitest'
import { webAddress } from './hosted-address'
import { readMessages, useBridge } from './useBridge'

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

  it('count only from its own frame and origin', () => {
    const contentWindow = window
    const receive = vi.fn()
    const scope = effectScope()
    scope.run(() => useBridge(ref({ contentWindow }), 'https://a.example', receive))
    const post = (source: Window | null, origin: string) =>
      dispatchEvent(new MessageEvent('message', { source, origin, data: 'close' }))

    post(null, 'https://a.example')
    post(contentWindow, 'https://b.example')
    expect(receive).not.toHaveBeenCalled()
    post(contentWindow, 'https://a.example')
    expect(receive).toHaveBeenCalledOnce()
    scope.stop()
    post(contentWindow, 'https://a.example')
    expect(receive).toHaveBeenCalledOnce()
  })
})
