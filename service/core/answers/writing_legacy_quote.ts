import { ok, type Endpoint } from '../call.ts'
import { quote } from '../prices.ts'

export const writingLegacyQuote: Endpoint = {
  '': (call) => ok(quote(call)),
}
