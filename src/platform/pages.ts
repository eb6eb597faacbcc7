import { markRaw, nextTick, shallowReactive, shallowRef, type Component, type ShallowRef } from 'vue'
import { callAll } from './callbacks'
import { formatAddress, parseAddress, type PageQuery, type QueryValues } from './address'
import { createChannel, type PageChannel } from './channel'

export interface PageEntry {
  /** Without a leading slash: `pages/login/login`. */
  path: string
  title: string
  /** Index in the tab bar; tab pages only. */
  tab?: number
  background?: string
  noBounce?: boolean
  /** The page beneath stays in sight. */
  seeThrough?: boolean
}

export type PageLoader = () => Promise<{ default: Component }>

export interface PageHooks {
  show: Set<() => void>
  hide: Set<() => void>
  unload: Set<() => void>
  reachBottom: Set<() => void>
  scroll: Set<(top: number) => void>
  /** Newest last; each says whether it consumed the press. */
  back: Set<() => boolean | void>
}

export interface OpenPage {
  readonly id: number
  readonly entry: PageEntry
  readonly query: PageQuery
  /** The page's end of the line to the page that opened it. */
  readonly opener: PageChannel
  readonly component: ShallowRef<Component | undefined>
  readonly failed: ShallowRef<boolean>
  /** On top of the stack and the app in the foreground. */
  readonly shown: ShallowRef<boolean>
  readonly root: ShallowRef<HTMLElement | undefined>
  readonly hooks: PageHooks
}

const table = new Map<string, PageEntry>()
const loaders = new Map<string, PageLoader>()
const loaded = new Map<string, Component>()

/** Every page that is alive, in the order of opening, so that none moves in the document (a moved frame reloads). */
export const livePages = shallowReactive<OpenPage[]>([])
/** What Back walks through; the first may be a tab page. Tab pages not in it live on unseen. */
export const pageStack = shallowReactive<OpenPage[]>([])

let lastId = 0
/** A page that lives unseen, and the line to it, for whoever opens it next. */
let readyPage: { page: OpenPage; opener: PageChannel } | undefined
/** The app is in the foreground. */
export const isAppVisible = shallowRef(true)
let shownPage: OpenPage | undefined
const afterChange = new Set<() => void>()

export function definePages(entries: readonly PageEntry[], pageLoaders: Record<string, PageLoader>) {
  for (const entry of entries) {
    table.set(entry.path, entry)
    const loader = pageLoaders[entry.path]
    if (loader) loaders.set(entry.path, loader)
  }
}

export const pageEntry = (path: string) => table.get(path.replace(/^\//, ''))
export const topPage = (): OpenPage | undefined => pageStack[pageStack.length - 1]
export const tabPath = (index: number) => [...table.values()].find((entry) => entry.tab === index)?.path
/** Called after every change of the stack, with the new top already in place. */
export const onStackChange = (listener: () => void) => void afterChange.add(listener)

/** A page's own query changed: its address does too. */
export const noteStackChange = () => callAll(afterChange)

export async function loadPage(page: OpenPage) {
  page.failed.value = false
  try {
    page.component.value = await prefetchPage(page.entry.path)
  } catch {
    page.failed.value = true
  }
}

/** Fetches a page's code ahead of its first visit. */
export async function prefetchPage(url: string): Promise<Component> {
  const { path } = parseAddress(url)
  const ready = loaded.get(path)
  if (ready) return ready
  const load = loaders.get(path)
  if (!load) throw new Error(`page "${path}" is not found`)
  const component = markRaw((await load()).default)
  loaded.set(path, component)
  return component
}

function createPage(entry: PageEntry, query: PageQuery, opener: PageChannel): OpenPage {
  const page: OpenPage = markRaw({
    id: ++lastId,
    entry,
    query,
    opener,
    component: shallowRef(loaded.get(entry.path)),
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
  livePages.push(page)
  if (!page.component.value) void loadPage(page)
  return page
}

/**
 * Brings a page to life before it is opened, once its code is there. Its query says only when it is shown what it was
 * opened for.
 */
export function prerenderPage(url: string) {
  const { entry, query } = target('prerenderPage', url, {}, 'page')
  if (readyPage || !loaded.has(entry.path)) return
  const [opener, opened] = createChannel()
  readyPage = { page: createPage(entry, query, opened), opener }
}

/** The page that is kept ready, if it was made for a query of this kind, or a new one. */
function openPage(entry: PageEntry, query: PageQuery) {
  const ready = readyPage
  if (ready?.page.entry === entry && Object.keys(ready.page.query).every((name) => name in query)) {
    readyPage = undefined
    Object.assign(ready.page.query, query)
    return ready
  }
  const [opener, opened] = createChannel()
  return { page: createPage(entry, query, opened), opener }
}

function closePage(page: OpenPage) {
  if (page === readyPage?.page) readyPage = undefined
  hidePage(page)
  callAll(page.hooks.unload)
  const place = livePages.indexOf(page)
  if (place >= 0) livePages.splice(place, 1)
}

function hidePage(page: OpenPage) {
  if (!page.shown.value) return
  page.shown.value = false
  callAll(page.hooks.hide)
}

function settle() {
  if (shownPage && shownPage !== topPage()) hidePage(shownPage)
  // The page that was left may have opened another one.
  const top = topPage()
  shownPage = top
  if (top && isAppVisible.value && !top.shown.value) {
    top.shown.value = true
    callAll(top.hooks.show)
  }
  noteStackChange()
  return nextTick()
}

/** The app went to the background or came back: the top page hears of it. */
export function setAppVisible(shown: boolean) {
  isAppVisible.value = shown
  const top = topPage()
  if (!top || top.shown.value === shown) return
  if (!shown) return hidePage(top)
  top.shown.value = true
  callAll(top.hooks.show)
}

function target(verb: string, url: string, values: QueryValues, wanted: 'tab' | 'page' | 'any') {
  const { path, query } = parseAddress(url)
  const entry = table.get(path)
  if (!entry) throw new Error(`${verb}:fail page "${path}" is not found`)
  const isTab = entry.tab !== undefined
  if (wanted === 'page' && isTab) throw new Error(`${verb}:fail can not open a tab page`)
  if (wanted === 'tab' && !isTab) throw new Error(`${verb}:fail not a tab page`)
  const given = parseAddress(formatAddress(path, values)).query
  return { entry, query: isTab ? {} : { ...query, ...given } }
}

function openTab(entry: PageEntry) {
  const kept = livePages.find((page) => page.entry === entry)
  return kept ?? createPage(entry, {}, createChannel()[1])
}

/** Puts a page on top. Resolves with the opener's end of the line to it. */
export async function navigateTo(url: string, values: QueryValues = {}): Promise<PageChannel> {
  const { entry, query } = target('navigateTo', url, values, 'page')
  const { page, opener } = openPage(entry, query)
  pageStack.push(page)
  await settle()
  return opener
}

/** Puts a page in the place of the top one. */
export async function redirectTo(url: string, values: QueryValues = {}): Promise<void> {
  const { entry, query } = target('redirectTo', url, values, 'page')
  const left = topPage()
  const page = createPage(entry, query, createChannel()[1])
  pageStack.splice(Math.max(pageStack.length - 1, 0), 1, page)
  if (left) closePage(left)
  await settle()
}

/** Shows a tab page and closes what is stacked above the tabs. */
export async function switchTab(url: string): Promise<void> {
  const { entry } = target('switchTab', url, {}, 'tab')
  const left = pageStack.filter((page) => page.entry.tab === undefined)
  pageStack.splice(0, pageStack.length, openTab(entry))
  left.reverse().forEach(closePage)
  await settle()
}

/** Closes everything, tab pages included, and opens one page anew. */
export async function reLaunch(url: string, values: QueryValues = {}): Promise<void> {
  const { entry, query } = target('reLaunch', url, values, 'any')
  const left = [...livePages]
  pageStack.splice(0, pageStack.length, createPage(entry, query, createChannel()[1]))
  left.reverse().forEach(closePage)
  await settle()
}

/** Goes back `delta` pages, at most to the first; on the only page it does nothing. */
export async function navigateBack(delta = 1): Promise<void> {
  const left = pageStack.splice(Math.max(pageStack.length - (Number(delta) || 1), 1))
  if (!left.length) return
  left.reverse().forEach(closePage)
  await settle()
}

let goHome = () => switchTab(tabPath(0)!)
/** For a stack without tabs, which has its home elsewhere. */
export const setHome = (way: () => Promise<void>) => void (goHome = way)

/** Where a page's own way out leads: to the page beneath, or home when there is none. */
export const goBackOrHome = () => (pageStack.length > 1 ? navigateBack() : goHome())

const isBeneath = (url: string) => pageStack.at(-2)?.entry === pageEntry(url)

/** To a page that may be the one beneath: then back, so that the two do not pile up. */
export const goBackOrNavigateTo = (url: string) => (isBeneath(url) ? navigateBack() : navigateTo(url))

/** The same for a page that is done with: it does not stay beneath. */
export const goBackOrRedirectTo = (url: string, values: QueryValues = {}) =>
  isBeneath(url) ? navigateBack() : redirectTo(url, values)
