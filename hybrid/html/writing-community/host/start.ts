import { createApp, h, ref } from 'vue'
import { bareOrigin } from '@/api/origin'
import { pressBack } from '@/platform/back'
import { emitAppEvent } from '@/platform/events'
import { appBridge, type AppBridge } from '@/platform/app-bridge'
import {
  definePages,
  onStackChange,
  prefetchPage,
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
import { viewLoaders, viewTable, type View } from '../view-table'
import { GuguNative, nativeLink } from './native-link'

const largestInset = 100
const noInsets: CommunityViewport = { topInset: 0, bottomInset: 0 }
const root = document.documentElement

function setWritingNativeViewport({ topInset, bottomInset }: CommunityViewport = noInsets) {
  for (const [side, inset] of Object.entries({ top: topInset, bottom: bottomInset }))
    root.style.setProperty(`--safe-${side}`, `${Math.min(Math.max(inset, 0), largestInset)}px`)
}

let started: Promise<void> | undefined
let lastUser = 0
/** Another user finds nothing of the one before. */
const generation = ref(0)

function takeLogin({ token, userId }: CommunityStart) {
  const hasChanged = token !== session.token
  Object.assign(session, { token, userId: token ? userId : 0 })
  if (!token) return
  if (lastUser && lastUser !== userId) {
    clearGuestDrafts()
    generation.value++
  } else if (hasChanged && started) emitAppEvent('loginSuccess')
  if (lastUser !== userId) switchDraftsTo(userId)
  lastUser = userId
}

const editorialView: View = 'manuscripts/manuscripts'
let isEditorial: boolean | undefined
function tellAppearance() {
  const editorial = topPage()?.entry.path === editorialView
  if (editorial === isEditorial) return
  isEditorial = editorial
  nativeLink('writing-appearance', { editorial })
}

definePages(viewTable, viewLoaders)
const firstPlace = () => resolveRoute(location.hash.slice(1))
const first = firstPlace()
// While the app is still to say who is there. A view that does not come is asked for again when it is opened.
if ('view' in first) prefetchPage(first.view).catch(() => {})

async function mount() {
  setHome(leaveFirstView)
  onStackChange(tellAppearance)
  const place = firstPlace()
  if (!('view' in place)) return openRoute(location.hash.slice(1), { replace: true })
  await reLaunch(place.view, place.query)
  createApp({ render: () => h(CommunityRoot, { generation: generation.value }) }).mount('#writing-app')
}

async function startWritingCommunity(start: CommunityStart, lentByApp: Partial<AppBridge> = {}) {
  if (!bareOrigin.test(start.origin)) return
  setWritingNativeViewport(start.viewport)
  takeLogin(start)
  if (!started) {
    session.origin = start.origin
    Object.assign(appBridge, lentByApp)
    started = mount()
  }
  await started
  nativeLink('ready')
}

/** The app's window cannot see the taps in its frame, by which it knows that somebody is there (`platform/history.ts`). */
if (parent !== window) addEventListener('click', () => parent.dispatchEvent(new Event('click')), true)

Object.assign(window, {
  GuguNative,
  GuguH5: { back: pressBack, setShown: setAppVisible },
  setWritingNativeViewport,
  startWritingCommunity,
} satisfies CommunityWindow & { GuguNative: object })
