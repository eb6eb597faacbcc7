import { seedDiscoverBanners } from './seed/banners.ts'

export const discoverTables = () => ({
  discoverBanners: seedDiscoverBanners(),
  /** How many times a feed of recommendations was started. Each one gets a different order. */
  recommendTurn: 0,
})
