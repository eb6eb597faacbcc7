// @vitest-environment node
import { createServer, type IncomingMessage, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest'
import { download, openStream, request, upload, type HttpRequest } from './http'

async function body(message: IncomingMessage) {
  const parts: Buffer[] = []
  for await (const part of message) parts.push(part)
  return Buffer.concat(parts).toString()
}

let server: Server
let origin = ''
beforeAll(async () => {
  Object.assign(globalThis, { location: { href: 'http://localhost/' } })
  // Replies with the request that it has received, except for the paths below.
  server = createServer(async (message, reply) => {
    const path = message.url!.split('?')[0]
    if (path === '/silent') return
    if (path === '/broken') return void reply.end('<b>Notice</b>{"code":200}')
    if (path === '/busy') return void reply.writeHead(503, { 'X-Wait': '9' }).end('{"msg":"忙"}')
    if (path === '/pieces') {
      const whole = Buffer.from('雨夜')
      for (const end of [2, 3, 4, 6]) {
        reply.write(whole.subarray(end === 2 ? 0 : end === 6 ? 4 : end - 1, end))
        await new Promise((resolve) => setTimeout(resolve, 80))
      }
      return void reply.end()
    }
    if (path === '/cut') {
      reply.writeHead(200, { 'Content-Length': '100' }).write('half')
      return void setTimeout(() => reply.destroy(), 40)
    }
    const { method, url, headers } = message
    reply.end(JSON.stringify({ method, url, type: headers['content-type'] ?? '', body: await body(message) }))
  })
  await new Promise<void>((resolve) => server.listen(0, resolve))
  origin = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
})
afterAll(() => {
  server.closeAllConnections()
  server.close()
})

describe('requests', () => {
  test.each<[string, Omit<HttpRequest, 'url'>, object]>([
    [
      'the parameters of a request are added to its address, except for those that are null or undefined',
      { params: { name: '林晚 & 舟+%', page: 2, none: undefined, gone: null } },
      { method: 'GET', body: '' },
    ],
    [
      'an object is sent as JSON in a POST request',
      { data: { id: 1, name: '舟' } },
      { method: 'POST', type: 'application/json', body: '{"id":1,"name":"舟"}' },
    ],
    [
      'a DELETE request can send data too',
      { method: 'delete', data: { id: 1 } },
      { method: 'DELETE', body: '{"id":1}' },
    ],
    ['a text is sent unchanged', { data: 'as it is' }, { body: 'as it is' }],
    [
      'an object is sent as a form if the Content-Type header says so',
      { data: { a: '1 & 2', b: null }, headers: { 'content-type': 'application/x-www-form-urlencoded' } },
      { type: 'application/x-www-form-urlencoded', body: 'a=1+%26+2' },
    ],
  ])('%s', async (_, options, expected) => {
    const { data } = await request({ url: `${origin}/echo?action=list`, ...options })
    expect(data).toMatchObject(expected)
    const query = new URL(data.url, origin).searchParams
    expect(Object.fromEntries(query)).toEqual(
      options.params ? { action: 'list', name: '林晚 & 舟+%', page: '2' } : { action: 'list' },
    )
  })

  test('the Content-Type of a multipart request names the boundary that its body uses', async () => {
    const form = new FormData()
    form.append('name', '封面')
    form.append('file', new Blob(['picture']), '渡口.png')
    for (const sent of [
      upload({ url: origin, data: form }),
      request({
        url: origin,
        data: Object.fromEntries(form),
        headers: { 'Content-Type': 'multipart/form-data' },
      }),
    ]) {
      const { type, body } = (await sent).data
      expect(body).toContain(type.split('boundary=')[1])
      expect(body).toMatch(/name="name"\r\n\r\n封面[^]*filename="渡口.png"[^]*picture/)
    }
  })
})

describe('replies', () => {
  test('a request that gets an error status does not throw, but returns the body of the reply', async () => {
    expect(await request({ url: `${origin}/busy` })).toMatchObject({
      status: 503,
      headers: { 'x-wait': '9' },
      data: { msg: '忙' },
    })
  })

  test('a reply with broken JSON is returned as text', async () => {
    expect((await request({ url: `${origin}/broken` })).data).toBe('<b>Notice</b>{"code":200}')
  })

  test.each([
    [
      'a request without a connection',
      () => request({ url: 'http://127.0.0.1:1/' }),
      'request:fail Network error',
    ],
    [
      'a request without a reply',
      () => request({ url: `${origin}/silent`, timeout: 30 }),
      'request:fail timeout',
    ],
    [
      'a stream without a reply',
      () => openStream({ url: `${origin}/silent`, timeout: 30 }),
      'request:fail timeout',
    ],
    [
      'a request that the caller aborts',
      () => request({ url: `${origin}/silent`, signal: AbortSignal.timeout(30) }),
      'request:fail abort',
    ],
    ['a download with an error status', () => download({ url: `${origin}/busy` }), 'request:fail HTTP 503'],
    ['a download that breaks off', () => download({ url: `${origin}/cut` }), 'request:fail Network error'],
  ])(
    '%s fails with a short message that does not contain the address of the server',
    async (_, send, message) => {
      const failure = await send().catch((error) => error)
      expect(failure.message).toBe(message)
      expect(failure.code).toBeTypeOf('number')
    },
  )

  test('a slow download does not time out while data arrives, and reports its progress', async () => {
    const received: number[] = []
    const onProgress = (bytes: number) => received.push(bytes)
    const file = await download({ url: `${origin}/pieces`, timeout: 200, onProgress })
    expect(await file.blob.text()).toBe('雨夜')
    expect(received).toEqual([2, 3, 4, 6])
  })

  test('a downloaded file gets no URL, which would keep it in memory until the app closes', async () => {
    const createUrl = vi.spyOn(URL, 'createObjectURL')
    await download({ url: `${origin}/pieces` })
    expect(createUrl).not.toHaveBeenCalled()
  })
})

describe('streams', () => {
  test('each piece of a stream is passed on as soon as it arrives', async () => {
    const { status, body } = await openStream({ url: `${origin}/pieces` })
    const sizes: number[] = []
    for await (const part of body) sizes.push(part.length)
    expect([status, ...sizes]).toEqual([200, 2, 1, 1, 2])
  })

  test.each([
    ['a broken connection', false, 'request:fail Network error'],
    ['an abort by the caller', true, 'request:fail abort'],
  ])('%s ends a stream with an error', async (_, aborted, message) => {
    const controller = new AbortController()
    const { body } = await openStream({ url: `${origin}/cut`, signal: controller.signal })
    const read = (async () => {
      for await (const part of body) if (aborted && part.length) controller.abort()
    })()
    await expect(read).rejects.toThrow(message)
  })
})
