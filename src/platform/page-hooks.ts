import {
  getCurrentInstance,
  inject,
  onActivated,
  onBeforeMount,
  onDeactivated,
  onMounted,
  onScopeDispose,
  provide,
  ref,
  watch,
  type InjectionKey,
  type WatchSource,
} from 'vue'
import type { PageQuery } from './address'
import { noteStackChange, type OpenPage, type PageHooks } from './pages'

interface PageContext {
  page: OpenPage
  query: PageQuery
  /** Shown inside another page, which owns the header, the scrolling and the tab bar. */
  embedded: boolean
}

const key: InjectionKey<PageContext> = Symbol('page')
export const providePage = (context: PageContext) => provide(key, context)

function context(): PageContext {
  const found = inject(key, undefined)
  if (!found) throw new Error('Page hooks work inside a page only')
  return found
}

/** Shows the components below as another page inside this one: its own query, this page's life. */
export const provideEmbeddedPage = (query: PageQuery) =>
  providePage({ page: context().page, query, embedded: true })

/** The page a component stands in. Elements are looked up inside it, since ids repeat across stacked pages. */
export function usePage() {
  const { page, query, embedded } = context()
  return {
    query,
    embedded,
    path: page.entry.path,
    title: page.entry.title,
    opener: page.opener,
    isPageVisible: page.shown,
    /** The page's scroll container. */
    root: page.root,
    find: (selector: string) => page.root.value?.querySelector<HTMLElement>(selector) ?? null,
    /** For what is asked once: a reload of the page does not ask it again. */
    forgetQuery(...names: string[]) {
      names.forEach((name) => delete query[name])
      noteStackChange()
    },
    scrollTo: (top: number, smooth = false) =>
      page.root.value?.scrollTo({ top, behavior: smooth ? 'smooth' : 'instant' }),
  }
}

function subscribe<K extends keyof PageHooks>(
  name: K,
  callback: PageHooks[K] extends Set<infer C> ? C : never,
) {
  const callbacks = context().page.hooks[name] as Set<unknown>
  callbacks.add(callback)
  onScopeDispose(() => callbacks.delete(callback))
}

/** Once, before the first drawing, with the decoded query. */
export function onLoad(callback: (query: PageQuery) => void) {
  const { query } = context()
  onBeforeMount(() => callback(query))
}

/** Each time the page comes into view: first when it is mounted, then from beneath or from the background. */
export function onShow(callback: () => void) {
  const { page } = context()
  onMounted(() => {
    page.hooks.show.add(callback)
    if (page.shown.value) callback()
  })
  onScopeDispose(() => page.hooks.show.delete(callback))
}

export const onHide = (callback: () => void) => subscribe('hide', callback)

/** When the page is closed. Parts of a page that come and go use Vue's own unmount hooks. */
export const onUnload = (callback: () => void) => subscribe('unload', callback)
export const onReachBottom = (callback: () => void) => subscribe('reachBottom', callback)
export const onPageScroll = (callback: (top: number) => void) => subscribe('scroll', callback)

/** Return true to consume the press. */
export const onBackPress = (callback: () => boolean | void) => subscribe('back', callback)

/** Whether KeepAlive has set aside what is being made: an answer that comes late may open a sheet there. */
function isMadeAside() {
  let place = getCurrentInstance()
  while (place && !place.isDeactivated) place = place.parent
  return Boolean(place)
}

/** A drawer, sheet or overlay that Back closes; the one opened last goes first. None while KeepAlive has it set aside. */
export function closeOnBack(isOpen: WatchSource<boolean>, close: () => void) {
  const { back } = context().page.hooks
  const isAside = ref(isMadeAside())
  onActivated(() => (isAside.value = false))
  onDeactivated(() => (isAside.value = true))
  const handler = () => {
    close()
    return true
  }
  watch(
    [isOpen, isAside],
    ([open, aside]) => void (open && !aside ? back.add(handler) : back.delete(handler)),
    { immediate: true },
  )
  onScopeDispose(() => back.delete(handler))
}
