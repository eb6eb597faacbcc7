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
  rating_count?: number
  use_count?: number
  /** Where it fits, in a few words each. */
  applicable_position?: string
  applicable_scale?: string
  applicable_mood?: string
  creator_name?: string
  creator_avatar?: string
  [field: string]: unknown
}

export interface LibraryRating {
  id: Id
  username?: string
  avatar?: string
  /** From 1 to 5. */
  rating: number
  comment?: string
  created_at?: string
}

/** A public library on its own page, with what it means to its reader. */
export interface LibraryDetail extends PublicLibrary {
  content?: string
  example?: string
  creator_library_count?: number
  ratings?: LibraryRating[]
  similar_libraries?: PublicLibrary[]
  is_joined?: boolean
  has_used?: boolean
  user_rated?: boolean
  user_rating?: number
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
