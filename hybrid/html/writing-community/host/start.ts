import { createApp, h, ref } from 'vue'
import { originPattern } from '@/api/origin'
import { pressBack } from '@/platform/back'
import { emitAppEvent } from '@/platform/events'
import { appBridge, type AppBridge } from '@/platform/app-bridge'
import {
  definePages,
  onStackChange,
  loadPageComponent,
  reLaunch,
  setAppVisible,
  setHome,
  topPage,
} from '@/platform/pages'
import type { CommunityStart, CommunityViewport, CommunityWindow } from '@/shell/writing-community'
import CommunityRoot from '../community-root.vue'
import { leaveFirstView, openRoute, resolveRoute } from '../routes'
import { session } from '../session'
import { clearGuestDrafts, switchDraftsTo } from '../shared/text-drafts'
import { viewLoaders, viewTable, type ViewPath } from '../view-table'
import { GuguNative, nativeLink } from './send-to-app'

const maxInsetPx = 100
const noInsets: CommunityViewport = { topInset: 0, bottomInset: 0 }
const rootElement = document.documentElement

function setWritingNativeViewport({ topInset, bottomInset }: CommunityViewport = noInsets) {
  for (const [side, inset] of Object.entries({ top: topInset, bottom: bottomInset }))
    rootElement.style.setProperty(`--safe-${side}`, `${Math.min(Math.max(inset, 0), maxInsetPx)}px`)
}

let mountPromise: Promise<void> | undefined
let lastUserId = 0
/**
 * Changes when another user signs in. All views are then created again, so that they show nothing of the previous
 * user.
 */
const viewsVersion = ref(0)

/**
 * Stores the login that the app has sent. If another user was signed in before, all views are created again.
 * Otherwise the open views stay, and load their data again if the login is new.
 */
function updateLogin({ token, userId }: CommunityStart) {
  const hasChanged = token !== session.token
  Object.assign(session, { token, userId: token ? userId : 0 })
  if (!token) return
  if (lastUserId && lastUserId !== userId) {
    clearGuestDrafts()
    viewsVersion.value++
  } else if (hasChanged && mountPromise) emitAppEvent('loginSuccess')
  if (lastUserId !== userId) switchDraftsTo(userId)
  lastUserId = userId
}

const editorialView: ViewPath = 'manuscripts/manuscripts'
let reportedEditorial: boolean | undefined
/** Tells the app whether the manuscripts are open, because the phone's status bar has another colour above them. */
function reportAppearance() {
  const editorial = topPage()?.entry.path === editorialView
  if (editorial === reportedEditorial) return
  reportedEditorial = editorial
  nativeLink('writing-appearance', { editorial })
}

definePages(viewTable, viewLoaders)
const resolveFirstRoute = () => resolveRoute(location.hash.slice(1))
const firstRoute = resolveFirstRoute()
// Loads the code of the first view early, before the app calls `startWritingCommunity`. If this fails, the code is
// loaded again when the view opens.
if ('view' in firstRoute) loadPageComponent(firstRoute.view).catch(() => {})

async function mount() {
  setHome(leaveFirstView)
  onStackChange(reportAppearance)
  const route = resolveFirstRoute()
  if (!('view' in route)) return openRoute(location.hash.slice(1), { replace: true })
  await reLaunch(route.view, route.query)
  createApp({ render: () => h(CommunityRoot, { viewsVersion: viewsVersion.value }) }).mount('#writing-app')
}

async function startWritingCommunity(start: CommunityStart, bridge: Partial<AppBridge> = {}) {
  if (!originPattern.test(start.origin)) return
  setWritingNativeViewport(start.viewport)
  updateLogin(start)
  if (!mountPromise) {
    session.origin = start.origin
    Object.assign(appBridge, bridge)
    mountPromise = mount()
  }
  await mountPromise
  nativeLink('ready')
}

/**
 * Passes each tap on to the app's window, which cannot see taps in an iframe. The app needs a tap to add the history
 * entry for its Back button: browsers skip entries that were added without one.
 */
if (parent !== window) addEventListener('click', () => parent.dispatchEvent(new Event('click')), true)

Object.assign(window, {
  GuguNative,
  GuguH5: { back: pressBack, setShown: setAppVisible },
  setWritingNativeViewport,
  startWritingCommunity,
} satisfies CommunityWindow & { GuguNative: object })
