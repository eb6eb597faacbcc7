import type { Id } from './reply'

export type LibraryKind = 'scenarios' | 'styles' | 'vocabs' | 'memes'

/**
 * An entry of the user's private library, which contains material that AI can use when it writes. For scenes and
 * styles, `content` is a text. For vocabulary and memes, it is a list of words.
 */
export interface PrivateLibraryItem {
  id: Id
  name: string
  content: string | string[]
  description?: string
  [field: string]: unknown
}

export interface PublicLibrary {
  id?: Id
  /**
   * The id of the library, if the reply lists the libraries that the user has joined. All other replies send it in
   * `id`.
   */
  library_id?: Id
  category: string
  name: string
  description?: string
  /** The credits that each use costs. The library is free if this is 0 or missing. */
  price?: number
  avg_rating?: number | string
  rating_count?: number
  use_count?: number
  /**
   * A library contains material that AI can use when it writes, such as scenes or words. This field and the next two
   * describe the texts for which the material is suitable: the position in the story, the length and the mood.
   */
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
  /** The number of stars, from 1 to 5. */
  rating: number
  comment?: string
  created_at?: string
}

/**
 * A public library (material that AI can use when it writes) as its own page shows it, with its ratings. The last
 * fields say whether the signed-in user has joined, used and rated the library.
 */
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

/**
 * Material that the user can pick, so that AI uses it in a text. It is an entry of the user's private library, or a
 * whole public library that the user has joined.
 */
export type LibraryEntry = PrivateLibraryItem & {
  is_public_library?: true
  public_library_id?: Id
  price?: number
}

/** Library entries by their kind: those that the user has picked for a text, or all that can be picked. */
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
