import { isMissingId } from '@/api/replies'
import type { QueryValues } from '@/platform/address'
import type { AppBridge } from '@/platform/app-bridge'

/** The kinds with a path of their own; that of all others stands in the query. */
export const communityPaths: Record<string, string> = {
  manuscript: '/writing/manuscripts',
  help: '/writing/help',
  calls: '/writing/calls',
}

export type CommunityTarget = { kind?: string } & QueryValues

/** Where a kind lies in the writing community; what comes with it becomes the query, without what is empty. */
export function communityRoute({ kind, ...values }: CommunityTarget): string {
  const own = kind && Object.hasOwn(communityPaths, kind) ? communityPaths[kind] : undefined
  const query = Object.entries(own ? values : { kind, ...values })
    .filter(([, value]) => !isMissingId(value))
    .map(([key, value]) => `${key}=${encodeURIComponent(value === true ? '1' : String(value))}`)
  return [own ?? '/writing', ...(query.length ? [query.join('&')] : [])].join('?')
}

/** The colour on which manuscripts lie, up to the edge of the screen. */
export const paperColour = '#f6f0e9'

/** Pixels that the phone keeps for itself: a frame is not told. */
export interface CommunityViewport {
  topInset: number
  bottomInset: number
}

export interface CommunityStart {
  /** Of the service. */
  origin: string
  /** Empty when nobody is signed in. */
  token: string
  userId: number
  viewport?: CommunityViewport
}

/** The window of the community, as the app finds it in its frame. */
export interface CommunityWindow {
  /** Rejects when nothing can be shown. Later calls bring a changed login. */
  startWritingCommunity?(start: CommunityStart, lent?: AppBridge): Promise<void>
  setWritingNativeViewport?(viewport: CommunityViewport): void
  GuguH5?: {
    back(): void
    /** The frame itself does not notice what lies above it. */
    setShown(shown: boolean): void
  }
}
