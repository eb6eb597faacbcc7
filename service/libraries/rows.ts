import type {
  LibraryKind,
  LibraryPreset,
  PrivateLibraryItem,
  PublicLibrary,
} from '../../src/api/records/library.ts'

export interface LibraryItemRow extends PrivateLibraryItem {
  id: number
  user_id: number
  kind: LibraryKind
}

export interface PublicLibraryRow extends PublicLibrary {
  id: number
  price: number
  rating_count: number
}

export interface LibraryRatingRow {
  id: number
  library_id: number
  user_id: number
  rating: number
  comment: string
  created_at: string
}

export interface PresetRow extends LibraryPreset {
  id: number
  user_id: number
  description: string
}
