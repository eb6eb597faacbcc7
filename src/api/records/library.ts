import type { Id } from './reply'

export type LibraryKind = 'scenarios' | 'styles' | 'vocabs' | 'memes'

/** An entry of the private library: text for scenes and styles, words for vocabulary and memes. */
export interface PrivateLibraryItem {
  id: Id
  name: string
  content: string | string[]
  description?: string
  [field: string]: unknown
}

export interface PublicLibrary {
  id?: Id
  /** In the list of joined libraries. */
  library_id?: Id
  category: string
  name: string
  description?: string
  /** Words charged for each use; 0 or absent is free. */
  price?: number
  avg_rating?: number | string
  use_count?: number
  creator_name?: string
  [field: string]: unknown
}

/** What the picker offers: a private entry, or a joined public library that stands in a list like one. */
export type LibraryEntry = PrivateLibraryItem & {
  is_public_library?: true
  public_library_id?: Id
  price?: number
}

/** The writing materials of one generation. */
export type LibrarySelection = Record<LibraryKind, LibraryEntry[]>

export interface LibraryPresetConfig {
  public_libraries?: Id[]
  private_libraries?: Partial<Record<LibraryKind, { id?: Id; name?: string; is_public?: boolean }[]>>
}

export interface LibraryPreset {
  id: Id
  name: string
  description?: string
  config?: LibraryPresetConfig
}
