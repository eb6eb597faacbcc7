import type { Id } from '@/api/records/reply'

export type SourceKind = 'character' | 'world' | 'comic' | 'article' | 'library' | 'user' | 'circle' | 'calls'

/** One result, from whichever source. */
export interface SearchResultItem {
  _type: SourceKind
  /** Unique across the sources. */
  _id: string
  _cover: string
  _title: string
  _desc: string
  /** One line of facts. */
  _extra: string
  /** The page of the app that shows it; what belongs to the writing community has a place there instead. */
  _route?: string
  _writingPage?: { kind: string; post?: number; answer?: number; call?: number }
  category?: string
  use_count?: number | string
  archived?: boolean
  [field: string]: unknown
}

/** As a source sends it. */
export type SourceRecord = Record<string, any> & { id: Id }

export const isSet = (value: unknown) => Boolean(value) && value !== '0'

export const textOf = (...values: unknown[]) => String(values.find(Boolean) ?? '')

export const facts = (...parts: unknown[]) => parts.filter(Boolean).join(' · ')

/** A code without a name of its own shows as it is. */
export const nameOf = (names: Record<string, string>, code: unknown) =>
  Object.hasOwn(names, String(code)) ? names[String(code)] : textOf(code)
