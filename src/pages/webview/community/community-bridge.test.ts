import { afterEach, expect, it, vi } from 'vitest'
import { request } from '@/platform/http'
import { appBridge } from '@/platform/app-bridge'
import { communityBridge } from './community-bridge'

afterEach(() => void delete appBridge.request)

it('a form that the community sends through the app arrives with all its fields', async () => {
  const sent = vi.fn<typeof fetch>(async () => new Response('{}'))
  vi.stubGlobal('fetch', sent)
  const form = new FormData()
  form.append('draft', '{"title":"渡口"}')
  form.append('images[]', new File(['picture'], '灯.png', { type: 'image/png' }))

  appBridge.request = (options) => {
    delete appBridge.request
    // FormData from another window is not recognised as such, so the app gets a list of its fields instead.
    expect(options.data).toBeUndefined()
    return communityBridge.request(options)
  }
  await request({ url: 'https://service.example/api', data: form, headers: { Authorization: 'Bearer a' } })

  const [, message] = sent.mock.calls[0]!
  expect(message).toMatchObject({ method: 'POST', headers: { Authorization: 'Bearer a' } })
  expect([...(message!.body as FormData)]).toEqual([...form])
})
