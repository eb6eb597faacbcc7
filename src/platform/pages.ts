import { markRaw, nextTick, shallowReactive, shallowRef, type Component, type ShallowRef } from 'vue'
import { callAll } from './callbacks'
import { formatAddress, parseAddress, type PageQuery, type QueryValues } from './address'
import { createChannel, type PageChannel } from './channel'

export interface PageEntry {
  /** Without a leading slash: `pages/login/login`. */
  path: string
  title: string
  /** The index in the tab bar. Only tab pages have one. */
  tabIndex?: number
  background?: string
  noBounce?: boolean
  /** Parts of the page are transparent, so the page below stays visible. */
  seeThrough?: boolean
}

export type PageLoader = () => Promise<{ default: Component }>

export interface PageHooks {
  show: Set<() => void>
  hide: Set<() => void>
  unload: Set<() => void>
  reachBottom: Set<() => void>
  scroll: Set<(top: number) => void>
  /** Handlers of Back. The newest one is called first, and returns true if it has handled the press. */
  back: Set<() => boolean | void>
}

export interface MountedPage {
  readonly id: number
  readonly entry: PageEntry
  readonly query: PageQuery
  /** Exchanges events with the page that has opened this one. */
  readonly opener: PageChannel
  readonly component: ShallowRef<Component | undefined>
  readonly failed: ShallowRef<boolean>
  /** Whether the page is on top of the stack and the app is in the foreground. */
  readonly shown: ShallowRef<boolean>
  readonly root: ShallowRef<HTMLElement | undefined>
  readonly hooks: PageHooks
}

const entriesByPath = new Map<string, PageEntry>()
const loaders = new Map<string, PageLoader>()
const loadedComponents = new Map<string, Component>()

/**
 * All mounted pages, in the order in which they were created. They are never sorted, because an iframe reloads when
 * it is moved in the document.
 */
export const mountedPages = shallowReactive<MountedPage[]>([])
/**
 * The open pages, from the first one to the visible one. Back closes the last page of this list. A page of the tab
 * bar can only be the first in this list. When the user changes to another tab, the page of the old tab leaves this
 * list, but stays mounted (`mountedPages`).
 */
export const pageStack = shallowReactive<MountedPage[]>([])

let lastId = 0
/**
 * A page that is mounted before the user opens it. The page that opens it receives `channelToPage`, so that the two
 * pages can exchange messages.
 */
let prerenderedPage: { page: MountedPage; channelToPage: PageChannel } | undefined
export const isAppVisible = shallowRef(true)
let shownPage: MountedPage | undefined
const stackListeners = new Set<() => void>()

export function definePages(entries: readonly PageEntry[], pageLoaders: Record<string, PageLoader>) {
  for (const entry of entries) {
    entriesByPath.set(entry.path, entry)
    const loader = pageLoaders[entry.path]
    if (loader) loaders.set(entry.path, loader)
  }
}

export const pageEntry = (path: string) => entriesByPath.get(path.replace(/^\//, ''))
export const topPage = (): MountedPage | undefined => pageStack[pageStack.length - 1]
export const tabPath = (index: number) =>
  [...entriesByPath.values()].find((entry) => entry.tabIndex === index)?.path
/** Calls `listener` after each change of the page stack, when `topPage` already returns the new page. */
export const onStackChange = (listener: () => void) => void stackListeners.add(listener)

/** Call this after changing the query of a page, so that the address in the browser is updated. */
export const notifyStackChange = () => callAll(stackListeners)

export async function loadPage(page: MountedPage) {
  page.failed.value = false
  try {
    page.component.value = await loadPageComponent(page.entry.path)
  } catch {
    page.failed.value = true
  }
}

/** Loads the code of a page, unless it is loaded already. Can be called before the page is opened. */
export async function loadPageComponent(url: string): Promise<Component> {
  const { path } = parseAddress(url)
  const ready = loadedComponents.get(path)
  if (ready) return ready
  const load = loaders.get(path)
  if (!load) throw new Error(`page "${path}" is not found`)
  const component = markRaw((await load()).default)
  loadedComponents.set(path, component)
  return component
}

function createPage(entry: PageEntry, query: PageQuery, opener: PageChannel): MountedPage {
  const page: MountedPage = markRaw({
    id: ++lastId,
    entry,
    query,
    opener,
    component: shallowRef(loadedComponents.get(entry.path)),
    failed: shallowRef(false),
    shown: shallowRef(false),
    root: shallowRef(),
    hooks: {
      show: new Set<() => void>(),
      hide: new Set<() => void>(),
      unload: new Set<() => void>(),
      reachBottom: new Set<() => void>(),
      scroll: new Set<(top: number) => void>(),
      back: new Set<() => boolean | void>(),
    },
  })
  mountedPages.push(page)
  if (!page.component.value) void loadPage(page)
  return page
}

/**
 * Mounts a page before the user opens it, if its code is loaded. The query in `url` is only a guess: its values are
 * replaced when the page is opened.
 */
export function prerenderPage(url: string) {
  const { entry, query } = parseTarget('prerenderPage', url, {}, 'page')
  if (prerenderedPage || !loadedComponents.has(entry.path)) return
  const [channelToPage, channelToOpener] = createChannel()
  prerenderedPage = { page: createPage(entry, query, channelToOpener), channelToPage }
}

/**
 * Returns the page that `prerenderPage` has mounted in advance, with the values of `query`. If that page has another
 * path, or a parameter that `query` does not replace, returns a new page instead.
 */
function takeOrCreatePage(entry: PageEntry, query: PageQuery) {
  const prerendered = prerenderedPage
  if (
    prerendered?.page.entry === entry &&
    Object.keys(prerendered.page.query).every((name) => name in query)
  ) {
    prerenderedPage = undefined
    Object.assign(prerendered.page.query, query)
    return prerendered
  }
  const [channelToPage, channelToOpener] = createChannel()
  return { page: createPage(entry, query, channelToOpener), channelToPage }
}

function closePage(page: MountedPage) {
  if (page === prerenderedPage?.page) prerenderedPage = undefined
  hidePage(page)
  callAll(page.hooks.unload)
  const index = mountedPages.indexOf(page)
  if (index >= 0) mountedPages.splice(index, 1)
}

function hidePage(page: MountedPage) {
  if (!page.shown.value) return
  page.shown.value = false
  callAll(page.hooks.hide)
}

/**
 * Call this after each change of `pageStack`. Hides the page that was visible until now, and shows the new top page.
 */
function showTopPage() {
  if (shownPage && shownPage !== topPage()) hidePage(shownPage)
  // `topPage` is called again, because the page that was just hidden may have opened another one.
  const top = topPage()
  shownPage = top
  if (top && isAppVisible.value && !top.shown.value) {
    top.shown.value = true
    callAll(top.hooks.show)
  }
  notifyStackChange()
  return nextTick()
}

/** Call this when the app goes to the background or returns. Runs the `onHide` or `onShow` hooks of the top page. */
export function setAppVisible(shown: boolean) {
  isAppVisible.value = shown
  const top = topPage()
  if (!top || top.shown.value === shown) return
  if (!shown) return hidePage(top)
  top.shown.value = true
  callAll(top.hooks.show)
}

function parseTarget(callerName: string, url: string, values: QueryValues, wanted: 'tab' | 'page' | 'any') {
  const { path, query } = parseAddress(url)
  const entry = entriesByPath.get(path)
  if (!entry) throw new Error(`${callerName}:fail page "${path}" is not found`)
  const isTab = entry.tabIndex !== undefined
  if (wanted === 'page' && isTab) throw new Error(`${callerName}:fail can not open a tab page`)
  if (wanted === 'tab' && !isTab) throw new Error(`${callerName}:fail not a tab page`)
  const given = parseAddress(formatAddress(path, values)).query
  return { entry, query: isTab ? {} : { ...query, ...given } }
}

function findOrCreateTabPage(entry: PageEntry) {
  const existingPage = mountedPages.find((page) => page.entry === entry)
  return existingPage ?? createPage(entry, {}, createChannel()[1])
}

/** Opens a page on top of the current one. Resolves with a channel for events between the two pages. */
export async function navigateTo(url: string, values: QueryValues = {}): Promise<PageChannel> {
  const { entry, query } = parseTarget('navigateTo', url, values, 'page')
  const { page, channelToPage } = takeOrCreatePage(entry, query)
  pageStack.push(page)
  await showTopPage()
  return channelToPage
}

export async function redirectTo(url: string, values: QueryValues = {}): Promise<void> {
  const { entry, query } = parseTarget('redirectTo', url, values, 'page')
  const leftPage = topPage()
  const page = createPage(entry, query, createChannel()[1])
  pageStack.splice(Math.max(pageStack.length - 1, 0), 1, page)
  if (leftPage) closePage(leftPage)
  await showTopPage()
}

/** Shows a tab page, and closes all pages that were opened above the tabs. */
export async function switchTab(url: string): Promise<void> {
  const { entry } = parseTarget('switchTab', url, {}, 'tab')
  const closedPages = pageStack.filter((page) => page.entry.tabIndex === undefined)
  pageStack.splice(0, pageStack.length, findOrCreateTabPage(entry))
  closedPages.reverse().forEach(closePage)
  await showTopPage()
}

/** Closes all pages, tab pages included, and opens a new one. */
export async function reLaunch(url: string, values: QueryValues = {}): Promise<void> {
  const { entry, query } = parseTarget('reLaunch', url, values, 'any')
  const closedPages = [...mountedPages]
  pageStack.splice(0, pageStack.length, createPage(entry, query, createChannel()[1]))
  closedPages.reverse().forEach(closePage)
  await showTopPage()
}

/** Closes the top `delta` pages. The first page always stays open. */
export async function navigateBack(delta = 1): Promise<void> {
  const closedPages = pageStack.splice(Math.max(pageStack.length - (Number(delta) || 1), 1))
  if (!closedPages.length) return
  closedPages.reverse().forEach(closePage)
  await showTopPage()
}

let goHome = () => switchTab(tabPath(0)!)
/**
 * Sets what `goBackOrHome` does on the first page. By default, it opens the first tab. The writing community has no
 * tabs, so it sets a function of its own.
 */
export const setHome = (openHome: () => Promise<void>) => void (goHome = openHome)

/** Goes back to the previous page, or to the home page if there is none. Back buttons on pages call this. */
export const goBackOrHome = () => (pageStack.length > 1 ? navigateBack() : goHome())

const isBeneath = (url: string) => pageStack.at(-2)?.entry === pageEntry(url)

/**
 * Opens a page, or goes back if it is the previous page. Otherwise two pages that lead to each other would pile up.
 */
export const goBackOrNavigateTo = (url: string) => (isBeneath(url) ? navigateBack() : navigateTo(url))

/** Like `goBackOrNavigateTo`, but a new page replaces the current one instead of opening above it. */
export const goBackOrRedirectTo = (url: string, values: QueryValues = {}) =>
  isBeneath(url) ? navigateBack() : redirectTo(url, values)
