import type { Id } from '@/api/records/reply'

export type SourceKind = 'character' | 'world' | 'comic' | 'article' | 'library' | 'user' | 'circle' | 'calls'

/**
 * A search result. Results of all kinds, such as articles and users, have these fields, so that the same cards can
 * show them.
 */
export interface SearchResultItem {
  _type: SourceKind
  /** Contains the kind, because results of different kinds may have the same id. */
  _id: string
  _cover: string
  _title: string
  _desc: string
  /** Short facts about the result, joined in one line, such as 现代 · 女 · 20岁. */
  _extra: string
  /**
   * The page of the app that shows the result. Posts and calls for submissions have `_writingPage` instead, because
   * the writing community shows them.
   */
  _route?: string
  _writingPage?: { kind: string; post?: number; answer?: number; call?: number }
  category?: string
  use_count?: number | string
  archived?: boolean
  [field: string]: unknown
}

/** A search result as the service sends it. Its fields depend on the kind of the result. */
export type SourceRecord = Record<string, any> & { id: Id }

export const isSet = (value: unknown) => Boolean(value) && value !== '0'

export const firstText = (...values: unknown[]) => String(values.find(Boolean) ?? '')

export const joinFacts = (...parts: unknown[]) => parts.filter(Boolean).join(' · ')

/**
 * Returns the Chinese name for a value that the service sends, such as 古风 for `ancient`. A value without a name is
 * returned as it is.
 */
export const nameOf = (names: Record<string, string>, code: unknown) =>
  Object.hasOwn(names, String(code)) ? names[String(code)] : firstText(code)
