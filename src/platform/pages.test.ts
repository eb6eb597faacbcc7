import { flushPromises, mount } from '@vue/test-utils'
import { h, KeepAlive, nextTick, ref, watch } from 'vue'
import { beforeAll, beforeEach, describe, expect, test, vi } from 'vitest'
import { parseAddress } from './address'
import { addBackHandler, pressBack } from './back'
import EmbeddedPage from './EmbeddedPage.vue'
import { closeOnBack, onBackPress, onHide, onLoad, onShow, onUnload } from './page-hooks'
import {
  definePages,
  prerenderPage,
  mountedPages,
  navigateBack,
  navigateTo,
  pageStack,
  redirectTo,
  reLaunch,
  setAppVisible,
  switchTab,
  topPage,
} from './pages'
import PageStack from './PageStack.vue'

/** The hooks that were called, each with the name of its page or component. */
const heard: string[] = []
const hear = (name: string) => {
  onShow(() => heard.push(`${name} show`))
  onLoad((query) => heard.push(`${name} load ${JSON.stringify(query)}`))
  onHide(() => heard.push(`${name} hide`))
  onUnload(() => heard.push(`${name} unload`))
}

const late = ref(false)
const drawerOpen = ref(false)
const drawerAside = ref(false)
const asksBeforeLeaving = ref(false)
const Part = { setup: () => (hear('part'), () => 'part') }
const Drawer = {
  setup() {
    closeOnBack(drawerOpen, () => (drawerOpen.value = false))
    return () => null
  },
}
const namedPage = (name: string) => ({
  setup() {
    hear(name)
    return () => h('p', name)
  },
})
const pages = {
  home: namedPage('home'),
  works: namedPage('works'),
  novel: namedPage('novel'),
  chapter: {
    setup() {
      hear('chapter')
      onBackPress(() => asksBeforeLeaving.value)
      return () => [
        h(KeepAlive, () => h(drawerAside.value ? { render: () => null } : Drawer)),
        late.value ? h(Part) : null,
      ]
    },
  },
  host: {
    setup: () => () => h(EmbeddedPage, { path: '/novel', query: { id: '7' } }),
  },
}

beforeAll(async () => {
  definePages(
    [
      { path: 'home', title: '首页', tabIndex: 0 },
      { path: 'works', title: '作品', tabIndex: 1 },
      ...['novel', 'chapter', 'host'].map((path) => ({ path, title: path })),
    ],
    Object.fromEntries(Object.entries(pages).map(([path, page]) => [path, async () => ({ default: page })])),
  )
  mount(PageStack)
})
beforeEach(async () => {
  late.value = drawerOpen.value = drawerAside.value = asksBeforeLeaving.value = false
  await reLaunch('home')
  await flushPromises()
  heard.length = 0
})
const paths = () => pageStack.map((page) => page.entry.path)
const takeHeard = async () => {
  await flushPromises()
  return heard.splice(0)
}

describe('navigation', () => {
  test.each<[string, () => Promise<unknown>]>([
    ['opening a page that does not exist', () => navigateTo('/nowhere')],
    ['opening a tab page with `navigateTo`', () => navigateTo('/works')],
    ['redirecting to a tab page', () => redirectTo('/works')],
    ['switching to a page that is not a tab', () => switchTab('/novel')],
    ['calling `reLaunch` with a page that does not exist', () => reLaunch('/nowhere')],
  ])('%s fails and changes nothing', async (_, go) => {
    await navigateTo('/novel')
    await takeHeard()
    await expect(go()).rejects.toThrow(':fail')
    expect(paths()).toEqual(['home', 'novel'])
    expect(await takeHeard()).toEqual([])
  })

  test.each<[string, () => Promise<unknown>, string[]]>([
    ['going back closes the chapter', () => navigateBack(), ['home', 'novel']],
    ['going back two pages leads to the home page', () => navigateBack(2), ['home']],
    ['going back further than there are pages leads to the home page', () => navigateBack(9), ['home']],
    [
      'a button that uses `navigateBack` itself as its click handler closes only the chapter',
      () => navigateBack(new Event('click') as never),
      ['home', 'novel'],
    ],
    ['a redirect replaces the chapter', () => redirectTo('host'), ['home', 'novel', 'host']],
    ['switching to another tab leaves only that tab open', () => switchTab('works?id=1'), ['works']],
    ['opening a novel with `reLaunch` closes all other pages', () => reLaunch('novel'), ['novel']],
    [
      'opening the chapter page again adds a second one',
      () => navigateTo('chapter'),
      ['home', 'novel', 'chapter', 'chapter'],
    ],
  ])('while the home page, a novel and its chapter are open, %s', async (_, go, left) => {
    await navigateTo('novel')
    await navigateTo('chapter')
    await go()
    expect(paths()).toEqual(left)
    expect(topPage()!.shown.value).toBe(true)
  })

  test('going back from the only page does nothing', async () => {
    await navigateBack()
    expect(paths()).toEqual(['home'])
    expect(await takeHeard()).toEqual([])
  })

  test('tab pages stay mounted when the user leaves them, except one that a redirect has replaced', async () => {
    const first = topPage()
    await switchTab('works')
    await switchTab('home')
    expect(topPage()).toBe(first)
    await redirectTo('novel')
    await switchTab('home')
    expect(topPage()).not.toBe(first)
    expect(mountedPages.map((page) => page.entry.path).sort()).toEqual(['home', 'works'])
  })

  test('if a page switches to a tab while another page opens above it, that tab is shown', async () => {
    const stop = watch(topPage()!.shown, () => void switchTab('works'), { flush: 'sync' })
    await navigateTo('novel')
    stop()
    await takeHeard()
    expect(paths()).toEqual(['works'])
    expect(mountedPages.filter((page) => page.shown.value)).toEqual([topPage()])
  })
})

test('a prerendered page is used once, when a page with the same path and query fields is opened', async () => {
  await navigateTo('novel')
  await navigateBack()
  prerenderPage('novel?id=0')
  const ready = mountedPages.at(-1)!
  expect(paths()).toEqual(['home'])
  await takeHeard()

  await navigateTo('novel', { chapter: 2 })
  expect(topPage()).not.toBe(ready)
  await takeHeard()
  const opener = await navigateTo('novel', { id: 3 })
  expect(topPage()).toBe(ready)
  expect(ready.query).toEqual({ id: '3' })
  expect(await takeHeard()).toEqual(['novel hide', 'novel show'])
  const told = vi.fn()
  opener.on('saved', told)
  ready.opener.emit('saved', 3)
  expect(told).toHaveBeenCalledWith(3)

  await navigateTo('novel', { id: 4 })
  expect(topPage()).not.toBe(ready)
  prerenderPage('novel?id=0')
  await reLaunch('home')
  await navigateTo('novel', { id: 5 })
  expect(mountedPages).toEqual(pageStack)
})

describe('page hooks', () => {
  test('hooks run in order when pages are opened, covered, shown again and closed', async () => {
    await navigateTo('novel', { id: 3 })
    expect(await takeHeard()).toEqual(['home hide', 'novel load {"id":"3"}', 'novel show'])
    await navigateTo('chapter')
    expect(await takeHeard()).toEqual(['novel hide', 'chapter load {}', 'chapter show'])
    await navigateBack(2)
    expect(await takeHeard()).toEqual(['chapter hide', 'chapter unload', 'novel unload', 'home show'])
  })

  test('a component that is added to an open page gets the query of the page and a call of `onShow`', async () => {
    await navigateTo('chapter', { id: 1 })
    await takeHeard()
    late.value = true
    expect(await takeHeard()).toEqual(['part load {"id":"1"}', 'part show'])
    late.value = false
    await nextTick()
    await navigateBack()
    expect(await takeHeard()).toEqual(['chapter hide', 'chapter unload', 'home show'])
  })

  test('`onHide` runs when the app goes to the background, and `onShow` when it returns', async () => {
    await navigateTo('novel')
    await takeHeard()
    setAppVisible(false)
    setAppVisible(false)
    await navigateBack()
    expect(await takeHeard()).toEqual(['novel hide', 'novel unload'])
    setAppVisible(true)
    expect(await takeHeard()).toEqual(['home show'])
  })

  test('a page inside another one has its own query, and is shown and closed with that page', async () => {
    await navigateTo('host', { id: 1 })
    expect(await takeHeard()).toEqual(['home hide', 'novel load {"id":"7"}', 'novel show'])
    await navigateBack()
    expect(await takeHeard()).toEqual(['novel hide', 'novel unload', 'home show'])
  })
})

describe('queries', () => {
  const text = '100% & 更多+字 = 中文?#/%20'
  test.each<[string, string, Record<string, unknown>, Record<string, string>]>([
    [
      'a page that is opened with an object as its query receives the values as text, without those that are null or undefined',
      '/novel',
      { text, page: 2, on: false, none: undefined, gone: null },
      { text, page: '2', on: 'false' },
    ],
    [
      'a page receives special characters from the query in its address unchanged',
      `/novel?text=${encodeURIComponent(text)}&empty=`,
      {},
      { text, empty: '' },
    ],
    [
      'if a value is given both in the address of a page and in the query object, the page receives the one from the object',
      'novel?id=1&tab=a',
      { id: 2 },
      { id: '2', tab: 'a' },
    ],
    [
      'a percent sign in the address of a page reaches the page, even if it was not encoded',
      'novel?rate=100%&a=b=c',
      {},
      { rate: '100%', a: 'b=c' },
    ],
  ])('%s', async (_, url, values, query) => {
    await navigateTo(url, values as never)
    expect(topPage()!.query).toEqual(query)
    expect(await takeHeard()).toContain(`novel load ${JSON.stringify(query)}`)
  })

  test('the query in an address of the browser, after a #, is decoded exactly once', () => {
    expect(parseAddress(`#/novel?text=${encodeURIComponent(text)}`)).toEqual({
      path: 'novel',
      query: { text },
    })
  })
})

describe('scrolling', () => {
  test('a covered page keeps its scroll position, even if the web view resets it', async () => {
    const root = topPage()!.root.value!
    root.scrollTop = 700
    await navigateTo('novel')
    root.scrollTop = 0
    await navigateBack()
    await nextTick()
    expect(root.scrollTop).toBe(700)
  })

  test('scrolling to the bottom of a page runs its `reachBottom` hooks once, and on a page too short to scroll each swipe runs them', async () => {
    const root = topPage()!.root.value!
    const reached = vi.fn()
    topPage()!.hooks.reachBottom.add(reached)
    const reach = (scrollHeight: number, scrollTop: number) => {
      Object.defineProperties(root, {
        clientHeight: { value: 800, configurable: true },
        scrollHeight: { value: scrollHeight, configurable: true },
      })
      root.scrollTop = scrollTop
      root.dispatchEvent(new Event('touchmove'))
      return reached.mock.calls.length
    }
    expect([reach(600, 0), reach(600, 0), reach(2000, 0), reach(2000, 1150), reach(2000, 1200)]).toEqual([
      1, 1, 1, 2, 2,
    ])
    expect([reach(2000, 0), reach(2000, 1200)]).toEqual([2, 3])

    // On a page that is too short to scroll, each swipe counts as reaching the bottom. So the user can load the next
    // rows again if they failed to load.
    reach(600, 0)
    root.dispatchEvent(new Event('touchstart'))
    expect([reach(600, 0), reach(600, 0)]).toEqual([5, 5])
  })
})

test('a page and the page that opened it exchange events, and early events wait for the first listener', async () => {
  const opened = await navigateTo('novel')
  const { opener } = topPage()!
  opened.emit('draft', 1)
  opened.emit('draft', 2)
  const listener = vi.fn()
  const stop = opener.on('draft', listener)
  opened.emit('draft', 3)
  stop()
  opened.emit('draft', 4)
  expect(listener.mock.calls).toEqual([[1], [2], [3]])

  const answered = vi.fn()
  opened.on('saved', answered)
  opener.emit('saved', { id: 1 })
  expect(answered).toHaveBeenCalledExactlyOnceWith({ id: 1 })
})

describe('the Back button', () => {
  test('closes the dialog, then the drawer, then the page unless the page prevents it', async () => {
    await navigateTo('chapter')
    await takeHeard()
    asksBeforeLeaving.value = drawerOpen.value = true
    await nextTick()
    const removeDialog = addBackHandler(() => true)

    expect(pressBack()).toBe(true)
    expect([drawerOpen.value, paths()]).toEqual([true, ['home', 'chapter']])
    removeDialog()
    pressBack()
    expect([drawerOpen.value, paths()]).toEqual([false, ['home', 'chapter']])
    await nextTick()
    pressBack()
    expect(paths()).toEqual(['home', 'chapter'])
    asksBeforeLeaving.value = false
    pressBack()
    expect(paths()).toEqual(['home'])
    expect(pressBack()).toBe(false)
  })

  test('does not close a drawer in a part of the page that is hidden', async () => {
    await navigateTo('chapter')
    await takeHeard()
    drawerOpen.value = drawerAside.value = true
    await nextTick()
    asksBeforeLeaving.value = true
    pressBack()
    expect(drawerOpen.value).toBe(true)
    drawerAside.value = false
    await nextTick()
    pressBack()
    expect(drawerOpen.value).toBe(false)
  })

  test('can be stopped by a page, unlike a call of `navigateBack`', async () => {
    await navigateTo('chapter')
    asksBeforeLeaving.value = true
    await navigateBack()
    expect(paths()).toEqual(['home'])
  })

  test('opens the home tab if the only open page is not a tab', async () => {
    await reLaunch('novel')
    expect(pressBack()).toBe(true)
    expect(paths()).toEqual(['home'])
  })
})
