import { isMissingId } from '@/api/replies'
import type { QueryValues } from '@/platform/address'
import type { AppBridge } from '@/platform/app-bridge'

/** Kinds of posts that have a path of their own. All other kinds share `/writing` and are named in its query. */
export const COMMUNITY_KIND_PATHS: Record<string, string> = {
  manuscript: '/writing/manuscripts',
  help: '/writing/help',
  calls: '/writing/calls',
}

export type CommunityTarget = { kind?: string } & QueryValues

/**
 * Returns the route of a list or a post in the writing community, such as `/writing/help?mine=1`. Empty values are
 * left out of the query.
 */
export function communityRoute({ kind, ...values }: CommunityTarget): string {
  const path = kind && Object.hasOwn(COMMUNITY_KIND_PATHS, kind) ? COMMUNITY_KIND_PATHS[kind] : undefined
  const query = Object.entries(path ? values : { kind, ...values })
    .filter(([, value]) => !isMissingId(value))
    .map(([key, value]) => `${key}=${encodeURIComponent(value === true ? '1' : String(value))}`)
  return [path ?? '/writing', ...(query.length ? [query.join('&')] : [])].join('?')
}

/** Background of the manuscripts. The phone's status bar gets the same colour. */
export const paperColour = '#f6f0e9'

/**
 * Pixels at the top and bottom of the screen that are covered by the phone, for example by the status bar. The
 * community runs in an iframe, which cannot measure them.
 */
export interface CommunityViewport {
  topInset: number
  bottomInset: number
}

export interface CommunityStart {
  /** The address of the service. */
  origin: string
  /** Empty for guests. */
  token: string
  userId: number
  viewport?: CommunityViewport
}

/** Functions of the writing community that the app calls. They are on the window of the community's iframe. */
export interface CommunityWindow {
  /**
   * Starts the community, or tells it about a changed login if it is running already. Rejects if the community cannot
   * be shown.
   */
  startWritingCommunity?(start: CommunityStart, bridge?: AppBridge): Promise<void>
  setWritingNativeViewport?(viewport: CommunityViewport): void
  GuguH5?: {
    back(): void
    /** Tells the community whether another page covers it. An iframe cannot notice that by itself. */
    setShown(shown: boolean): void
  }
}
