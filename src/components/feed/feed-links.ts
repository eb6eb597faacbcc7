import { inject, provide, type InjectionKey } from 'vue'
import type { HomeRow } from '@/view-modules/feed/rows'
import type { Section } from './frame/sections'

/** Where something leads: an address, or what a tap does. An empty address leads nowhere. */
export type LinkTarget = string | (() => unknown)

/** The feed stands in the app, which opens its pages, and on the website, which has addresses. */
export interface FeedLinks {
  row: (row: HomeRow) => LinkTarget
  /** The topic that a row is about, where the row itself is an answer to it. */
  post: (row: HomeRow) => LinkTarget
  author: (row: HomeRow) => LinkTarget
  section: (section: Section) => LinkTarget
  community: (kind: 'manuscript' | 'help' | 'calls') => LinkTarget
  compose: LinkTarget
  search: (inCircle: boolean) => LinkTarget
  /** Tells how to get words for nothing. */
  freeCredits: LinkTarget
  messages: LinkTarget
}

const key: InjectionKey<FeedLinks> = Symbol('feed ways')
export const provideFeedLinks = (ways: FeedLinks) => provide(key, ways)
export const useFeedLinks = () => inject(key)!
