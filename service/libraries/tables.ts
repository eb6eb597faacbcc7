import {
  seedJoinedLibraries,
  seedLibraryBanners,
  seedLibraryItems,
  seedLibraryRatings,
  seedPresets,
  seedPublicLibraries,
  seedUsedLibraries,
} from './seed/libraries.ts'

export const libraryTables = () => ({
  libraryItems: seedLibraryItems(),
  libraryBanners: seedLibraryBanners(),
  publicLibraries: seedPublicLibraries(),
  /** Keys are user ids, values the ids of the libraries that the user has joined. */
  joinedLibraries: seedJoinedLibraries(),
  /** Libraries that a user has used for writing, and may therefore rate. Keys are user ids. */
  usedLibraries: seedUsedLibraries(),
  libraryRatings: seedLibraryRatings(),
  presets: seedPresets(),
})
