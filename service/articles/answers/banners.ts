import { withoutLogin, type Endpoint } from '../../core/call.ts'

export const banners: Endpoint = {
  list: withoutLogin(({ store }) => ({ success: true, data: store.banners })),
}
