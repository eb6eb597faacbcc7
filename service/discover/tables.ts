import { seedDiscoverBanners } from './seed/banners.ts'

export const discoverTables = () => ({
  discoverBanners: seedDiscoverBanners(),
  /** How often a feed of recommendations was begun. */
  recommendTurn: 0,
})
