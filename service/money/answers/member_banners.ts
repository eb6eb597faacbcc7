import { ok, type Endpoint } from '../../core/call.ts'

export const memberBanners: Endpoint = {
  list: ({ store }) => ok(store.memberBanners),
}
