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
import { notifyStackChange, type MountedPage, type PageHooks } from './pages'

interface PageContext {
  page: MountedPage
  query: PageQuery
  /** Whether the page is shown inside another page, which provides the header, the scrolling and the tab bar. */
  embedded: boolean
}

const key: InjectionKey<PageContext> = Symbol('page')
export const providePage = (context: PageContext) => provide(key, context)

function context(): PageContext {
  const found = inject(key, undefined)
  if (!found) throw new Error('Page hooks work inside a page only')
  return found
}

/**
 * Call this in a component that shows another page inside the current one. The components below it get the given
 * `query`, and are shown, hidden and closed together with the current page.
 */
export const provideEmbeddedPage = (query: PageQuery) =>
  providePage({ page: context().page, query, embedded: true })

/**
 * The page to which the calling component belongs. Look up elements with `find`, because several open pages may
 * contain the same id.
 */
export function usePage() {
  const { page, query, embedded } = context()
  return {
    query,
    embedded,
    path: page.entry.path,
    title: page.entry.title,
    opener: page.opener,
    isPageVisible: page.shown,
    /** The element that scrolls the page's content. */
    root: page.root,
    find: (selector: string) => page.root.value?.querySelector<HTMLElement>(selector) ?? null,
    /**
     * Removes fields from the query and from the address. Use it for fields that start an action, so that a reload of
     * the page does not repeat the action.
     */
    forgetQuery(...names: string[]) {
      names.forEach((name) => delete query[name])
      notifyStackChange()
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

/** Runs `callback` once, before the page is rendered for the first time. The values of `query` are decoded. */
export function onLoad(callback: (query: PageQuery) => void) {
  const { query } = context()
  onBeforeMount(() => callback(query))
}

/**
 * Runs `callback` each time the page becomes visible: when it opens, when the page above it closes, and when the app
 * returns from the background.
 */
export function onShow(callback: () => void) {
  const { page } = context()
  onMounted(() => {
    page.hooks.show.add(callback)
    if (page.shown.value) callback()
  })
  onScopeDispose(() => page.hooks.show.delete(callback))
}

export const onHide = (callback: () => void) => subscribe('hide', callback)

/**
 * Runs `callback` when the page is closed. A component that can disappear earlier uses Vue's `onUnmounted` instead.
 */
export const onUnload = (callback: () => void) => subscribe('unload', callback)
export const onReachBottom = (callback: () => void) => subscribe('reachBottom', callback)
export const onPageScroll = (callback: (top: number) => void) => subscribe('scroll', callback)

/** `callback` returns true if it has handled Back. The page then stays open. */
export const onBackPress = (callback: () => boolean | void) => subscribe('back', callback)

/**
 * Whether the calling component is created inside a `KeepAlive` that is deactivated. This happens when a late reply
 * opens a sheet in a hidden tab.
 */
function isInDeactivatedComponent() {
  let component = getCurrentInstance()
  while (component && !component.isDeactivated) component = component.parent
  return Boolean(component)
}

/**
 * Lets Back close a drawer, sheet or overlay. If several are open, the one that was opened last closes first. Back
 * ignores them while `KeepAlive` has deactivated their component.
 */
export function closeOnBack(isOpen: WatchSource<boolean>, close: () => void) {
  const { back } = context().page.hooks
  const isDeactivated = ref(isInDeactivatedComponent())
  onActivated(() => (isDeactivated.value = false))
  onDeactivated(() => (isDeactivated.value = true))
  const handler = () => {
    close()
    return true
  }
  watch(
    [isOpen, isDeactivated],
    ([open, deactivated]) => {
      if (open && !deactivated) back.add(handler)
      else back.delete(handler)
    },
    { immediate: true },
  )
  onScopeDispose(() => back.delete(handler))
}
