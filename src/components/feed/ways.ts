import { inject, provide, type InjectionKey } from 'vue'
import type { HomeRow } from '@/view-modules/feed/rows'
import type { Section } from './frame/sections'

/** Where something leads: an address, or what a tap does. An empty address leads nowhere. */
export type Way = string | (() => unknown)

/** The feed stands in the app, which opens its pages, and on the website, which has addresses. */
export interface FeedWays {
  row: (row: HomeRow) => Way
  /** The topic that a row is about, where the row itself is an answer to it. */
  post: (row: HomeRow) => Way
  author: (row: HomeRow) => Way
  section: (section: Section) => Way
  community: (kind: 'manuscript' | 'help' | 'calls') => Way
  compose: Way
  search: (inCircle: boolean) => Way
  /** Tells how to get words for nothing. */
  words: Way
  messages: Way
}

const key: InjectionKey<FeedWays> = Symbol('feed ways')
export const provideFeedWays = (ways: FeedWays) => provide(key, ways)
export const useFeedWays = () => inject(key)!
