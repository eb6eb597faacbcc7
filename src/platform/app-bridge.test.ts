import { beforeEach, expect, it, vi } from 'vitest'

beforeEach(() => vi.resetModules())

it("a page that the app shows in an iframe uses the phone's plugins through the app's window", async () => {
  vi.stubGlobal('top', { Capacitor: { getPlatform: () => 'android' } })
  expect(await import('./runtime')).toMatchObject({ platform: 'android', hasPhonePlugins: false })

  const { appBridge: lent } = await import('./app-bridge')
  Object.assign(lent, { copyText: vi.fn(), choosePictures: vi.fn(), keepCopy: vi.fn() })
  const { removeStorage, setStorage } = await import('./storage')
  setStorage('draft', '渡口')
  removeStorage('draft')
  expect(vi.mocked(lent.keepCopy!).mock.calls).toEqual([
    ['draft', '"渡口"'],
    ['draft', null],
  ])
  await (await import('./system')).copyText('渡口')
  expect(lent.copyText).toHaveBeenCalledWith('渡口')
  await (await import('./pictures')).choosePictures({ count: 3 })
  expect(lent.choosePictures).toHaveBeenCalledWith({ count: 3 })
})
