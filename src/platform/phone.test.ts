import { File as NodeFile } from 'node:buffer'
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { download, request } from './http'
import { pickOnPhone } from './phone-pictures'
import { choosePictures } from './pictures'
import { openInAppBrowser } from './system'
import { getStorage, removeStorage, restoreStorage, setStorage, storageKeys } from './storage'

/** The simulated plugins of a phone: what they have stored, and mocks of their calls. */
const phone = vi.hoisted(() => ({
  platform: 'android',
  kept: new Map<string, string>(),
  request: vi.fn(),
  downloadFile: vi.fn<(options: any) => Promise<void>>(async () => {}),
  pickImages: vi.fn(),
  browse: vi.fn(),
  closeBrowser: undefined as (() => void) | undefined,
}))
vi.mock('./runtime', () => ({
  get platform() {
    return phone.platform
  },
  hasPhonePlugins: true,
}))
vi.mock('@capacitor/core', () => ({
  Capacitor: { convertFileSrc: (uri: string) => uri },
  CapacitorHttp: { request: phone.request },
}))
vi.mock('@capacitor/filesystem', () => ({
  Directory: {},
  Filesystem: {
    addListener: async () => ({ remove: async () => {} }),
    downloadFile: phone.downloadFile,
    getUri: async () => ({ uri: 'data:,1' }),
    deleteFile: async () => {},
  },
}))
vi.mock('@capacitor/preferences', () => ({
  Preferences: {
    set: async ({ key, value }: { key: string; value: string }) => void phone.kept.set(key, value),
    get: async ({ key }: { key: string }) => ({ value: phone.kept.get(key) ?? null }),
    remove: async ({ key }: { key: string }) => void phone.kept.delete(key),
    keys: async () => ({ keys: [...phone.kept.keys()] }),
  },
}))
vi.mock('@capacitor/camera', () => ({
  Camera: { pickImages: phone.pickImages },
  CameraResultType: {},
  CameraSource: {},
}))
vi.mock('@capacitor/browser', () => ({
  Browser: {
    open: phone.browse,
    addListener: async (_: 'browserFinished', listener: () => void) => {
      phone.closeBrowser = listener
      return { remove: async () => void (phone.closeBrowser = undefined) }
    },
  },
}))
vi.mock('./phone-files', () => ({}))
vi.mock('@capacitor-community/media', () => ({}))

beforeEach(async () => {
  vi.clearAllMocks()
  ;[...phone.kept.keys(), ...storageKeys()].forEach(removeStorage)
  await vi.waitFor(() => expect(phone.kept.size).toBe(0))
})

describe('storage', () => {
  test.each([
    ['文'],
    [''],
    [0],
    [12.5],
    [true],
    [null],
    [{ id: 1, tags: ['a'] }],
    [[1, '2']],
    ['{"id":1}'],
    ['12'],
  ])(
    'the stored value %j is restored with its type after the data of the web view was cleared',
    async (value) => {
      setStorage('key', value)
      const read = value === null ? '' : value
      expect(getStorage('key')).toEqual(read)
      await vi.waitFor(() => expect(phone.kept.has('key')).toBe(true))
      localStorage.clear()
      expect(getStorage('key')).toBe('')
      await restoreStorage()
      expect(getStorage('key')).toEqual(read)
    },
  )

  test('when the app starts, a stored value is not replaced by an older backup copy', async () => {
    phone.kept.set('draft', '"older"')
    setStorage('draft', 'newer')
    await restoreStorage()
    expect(getStorage('draft')).toBe('newer')
  })

  test('if a value changes several times, the phone keeps a copy of the last one', async () => {
    setStorage('draft', 'old')
    removeStorage('draft')
    setStorage('draft', 'new')
    setStorage('gone', 1)
    removeStorage('gone')
    await vi.waitFor(() => expect([...phone.kept]).toEqual([['draft', '"new"']]))
  })
})

describe('http', () => {
  test('requests are sent by the phone, and replies look the same as in a browser', async () => {
    phone.request.mockResolvedValue({
      status: 404,
      headers: { 'Content-Type': 'text/html' },
      data: '{"code":404}',
    })
    const reply = await request({ url: 'https://q.test/a', params: { q: '舟' }, data: { id: 1 } })
    expect(reply).toEqual({ status: 404, headers: { 'content-type': 'text/html' }, data: { code: 404 } })
    expect(phone.request).toHaveBeenCalledExactlyOnceWith({
      url: 'https://q.test/a?q=%E8%88%9F',
      method: 'POST',
      headers: { 'Content-Type': 'application/json', Connection: 'close' },
      data: '{"id":1}',
    })
  })

  test.each([
    [
      'a reply with broken JSON is read as empty, because the phone has replaced it with an error text',
      'application/json; charset=utf-8',
      '未能读取数据，因为它的格式不正确。',
      '',
    ],
    [
      'the data of a reply with valid JSON arrive unchanged',
      'application/json',
      { code: 200 },
      { code: 200 },
    ],
    ['a reply that is a plain text is read unchanged', 'text/html', '维护中', '维护中'],
  ])('on an iPhone, %s', async (_, type, data, read) => {
    phone.platform = 'ios'
    phone.request.mockResolvedValue({ status: 200, headers: { 'Content-Type': type }, data })
    expect((await request({ url: 'https://q.test/a' })).data).toEqual(read)
    phone.platform = 'android'
  })

  test('a download closes its connection, since Android could send a later request twice on an open one', async () => {
    await download({ url: 'https://q.test/1.png' })
    expect(phone.downloadFile.mock.lastCall![0].headers).toMatchObject({ Connection: 'close' })
  })

  test('a download fails with different errors for a missing file and for a broken connection', async () => {
    phone.request.mockResolvedValueOnce({ status: 404, headers: {}, data: '' }).mockRejectedValue(new Error())
    for (const reason of ['HTTP 404', 'Network error']) {
      phone.downloadFile.mockRejectedValueOnce(new Error('https://q.test/1.png'))
      await expect(download({ url: 'https://q.test/1.png' })).rejects.toThrow(`request:fail ${reason}`)
    }
  })

  test('the names, texts and files of a form arrive unchanged', async () => {
    phone.request.mockResolvedValue({ status: 200, headers: {}, data: '' })
    const data = new FormData()
    data.append('正文', '第一行\n第二行\r\n"100%"')
    data.append('file', new Blob(['舟'], { type: 'image/png' }), '渡口 "灯"\n100%.png')
    data.append('file', new Blob([new Uint8Array([0, 13, 10, 255])]), 'notes')
    await request({ url: 'https://q.test/a', data })
    const { headers, data: sent } = phone.request.mock.lastCall![0]
    // Node parses the form here. Since version 24, it accepts only files of Node's own `File` class.
    vi.stubGlobal('File', NodeFile)
    const form = await new Response(Buffer.from(sent, 'base64'), { headers }).formData()
    vi.unstubAllGlobals()
    expect(form.get('正文')).toBe('第一行\r\n第二行\r\n"100%"')
    const [picture, notes] = form.getAll('file') as File[]
    expect([picture!.name, picture!.type, await picture!.text()]).toEqual([
      '渡口 "灯"\n100%.png',
      'image/png',
      '舟',
    ])
    expect([notes!.name, notes!.type]).toEqual(['notes', 'application/octet-stream'])
    expect([...new Uint8Array(await notes!.arrayBuffer())]).toEqual([0, 13, 10, 255])
  })

  test.each([
    [
      'a request without a connection',
      { timeout: 1000 },
      () => Promise.reject(new Error('Unable to resolve host "q.test"')),
      'Network error',
    ],
    ['a request without a reply', { timeout: 20 }, () => new Promise(() => {}), 'timeout'],
    [
      'a request that the caller aborts',
      { signal: AbortSignal.timeout(20) },
      () => new Promise(() => {}),
      'abort',
    ],
  ])('%s fails with the same message as in a browser', async (_, options, answer, words) => {
    phone.request.mockImplementation(answer)
    await expect(request({ url: 'https://q.test/a', ...options })).rejects.toThrow(`request:fail ${words}`)
  })
})

test.each([
  ['User cancelled photos app', 'cancelled'],
  ['User denied access to photos', 'refused'],
])('if picking pictures fails with "%s", the status is "%s"', async (message, status) => {
  phone.pickImages.mockRejectedValue(new Error(message))
  expect(await choosePictures({ source: 'album' })).toEqual({ status })
})

test('if one picked picture cannot be read, the others are still returned', async () => {
  const photos = ['data:image/png,1', 'gone:1'].map((webPath) => ({ webPath, format: 'png' }))
  phone.pickImages.mockResolvedValue({ photos })
  const picked = await pickOnPhone('album', 2)
  expect(picked).toMatchObject([{ blob: { size: 1 } }, { blob: { size: 0 } }])
})

test('a photo that is still loading on an iPhone counts as cancelled if the album is opened again, because the plugin then forgets it', async () => {
  phone.platform = 'ios'
  phone.pickImages.mockReturnValueOnce(new Promise(() => {}))
  const first = pickOnPhone('album', 1)
  phone.pickImages.mockResolvedValueOnce({ photos: [{ webPath: 'data:image/png,1', format: 'png' }] })
  expect(await pickOnPhone('album', 1)).toHaveLength(1)
  expect(await first).toBe('cancelled')
  phone.platform = 'android'
})

test('`openInAppBrowser` resolves when the user closes the browser', async () => {
  const done = vi.fn()
  const browsing = openInAppBrowser!('https://q.test/a').then(done)
  await vi.waitFor(() => expect(phone.browse).toHaveBeenCalledWith({ url: 'https://q.test/a' }))
  expect(done).not.toHaveBeenCalled()
  phone.closeBrowser!()
  await browsing
  expect(phone.closeBrowser).toBeUndefined()

  phone.browse.mockRejectedValue(new Error('Unable to display URL'))
  await expect(openInAppBrowser!('https://q.test/a')).rejects.toThrow()
  expect(phone.closeBrowser).toBeUndefined()
})
