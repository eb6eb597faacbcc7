import { inject, provide, type InjectionKey } from 'vue'
import type { HomeRow } from '@/view-modules/feed/rows'
import type { Section } from './frame/sections'

/** An address, or a function that opens the target. A link with an empty address does nothing. */
export type LinkTarget = string | (() => unknown)

/** The links of the feed. The app passes functions that open its pages, the website passes addresses. */
export interface FeedLinks {
  /** The link to what the row shows: a topic, an answer or something else. */
  row: (row: HomeRow) => LinkTarget
  /** The link to the topic of a row. If the row shows an answer, this is the topic that was answered. */
  topic: (row: HomeRow) => LinkTarget
  author: (row: HomeRow) => LinkTarget
  section: (section: Section) => LinkTarget
  community: (kind: 'manuscript' | 'help' | 'calls') => LinkTarget
  composer: LinkTarget
  searchPage: (inCircle: boolean) => LinkTarget
  /** An article that explains how to get free credits. */
  freeCredits: LinkTarget
  messages: LinkTarget
}

const key: InjectionKey<FeedLinks> = Symbol('feed links')
export const provideFeedLinks = (links: FeedLinks) => provide(key, links)
export const useFeedLinks = () => inject(key)!
