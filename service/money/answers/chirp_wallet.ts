import { cursorPageOf, ok, type Endpoint } from '../../core/call.ts'
import { chirpsOf, ownedBy } from '../money.ts'
import type { ChirpRow } from '../rows.ts'

const filters: Record<string, (row: ChirpRow) => boolean> = {
  income: ({ available_delta }) => Number(available_delta) > 0,
  expense: ({ available_delta }) => Number(available_delta) < 0,
  frozen: ({ frozen_delta }) => Number(frozen_delta) > 0,
  released: ({ frozen_delta }) => Number(frozen_delta) < 0,
}

export const chirpWallet: Endpoint = {
  balance: ({ store, user }) => {
    const { available, frozen } = chirpsOf(store, user)
    return ok({ available: String(available), frozen: String(frozen) })
  },

  /** A request without an action loads the ledger. */
  '': ({ store, user, query }) => {
    const rows = ownedBy(store.chirpLedger, user).filter(filters[query.filter] ?? (() => true))
    const { items, next_cursor } = cursorPageOf(rows, query, 15)
    return ok({ ...chirpsOf(store, user), entries: items, next_cursor })
  },
}
