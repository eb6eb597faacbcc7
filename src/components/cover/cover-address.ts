import { BUILT_IN_ORIGIN } from '@/api/origin'
import { resolveCoverUrl } from '@/shell/asset-url'

/** Where the cover of a new work can be seen, also one that is still on the device alone. */
export const coverAddress = (cover: string) =>
  cover.startsWith('blob:') ? cover : resolveCoverUrl(cover, BUILT_IN_ORIGIN)
