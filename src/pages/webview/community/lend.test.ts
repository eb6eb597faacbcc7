import { afterEach, expect, it, vi } from 'vitest'
import { request } from '@/platform/http'
import { appBridge } from '@/platform/app-bridge'
import { lentToCommunity } from './lend'

afterEach(() => void delete appBridge.request)

it('a form that the community sends leaves the app whole', async () => {
  const sent = vi.fn<typeof fetch>(async () => new Response('{}'))
  vi.stubGlobal('fetch', sent)
  const form = new FormData()
  form.append('draft', '{"title":"渡口"}')
  form.append('images[]', new File(['picture'], '灯.png', { type: 'image/png' }))

  appBridge.request = (options) => {
    delete appBridge.request
    // What comes from another window is no `FormData` of this one.
    expect(options.data).toBeUndefined()
    return lentToCommunity.request(options)
  }
  await request({ url: 'https://service.example/api', data: form, headers: { Authorization: 'Bearer a' } })

  const [, message] = sent.mock.calls[0]!
  expect(message).toMatchObject({ method: 'POST', headers: { Authorization: 'Bearer a' } })
  expect([...(message!.body as FormData)]).toEqual([...form])
})
