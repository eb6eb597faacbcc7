import { ok, type Endpoint } from '../call.ts'

export const memberBanners: Endpoint = {
  list: ({ store }) => ok(store.memberBanners),
}
