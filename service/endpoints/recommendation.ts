import { ok, open, type Endpoint } from '../call.ts'

export const recommendation: Endpoint = {
  record_interaction: open(() => ok()),
}
