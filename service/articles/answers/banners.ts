import { open, type Endpoint } from '../../core/call.ts'

export const banners: Endpoint = {
  list: open(({ store }) => ({ success: true, data: store.banners })),
}
