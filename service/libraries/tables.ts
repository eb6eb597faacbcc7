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
  /** Ids of public libraries, by user. */
  joinedLibraries: seedJoinedLibraries(),
  /** Those with which a user has written something, by user. */
  usedLibraries: seedUsedLibraries(),
  libraryRatings: seedLibraryRatings(),
  presets: seedPresets(),
})
