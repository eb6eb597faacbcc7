import type { Store } from '../core/call.ts'
import { addRow, rowsOf, type Table } from '../core/rows.ts'
import { timeText } from '../core/times.ts'
import type { UserRow } from '../users/rows.ts'
import type { ChirpBalance, Owned } from './rows.ts'

export const ownedBy = <Row extends Owned>(table: Table<Row>, user: UserRow) =>
  rowsOf(table)
    .filter((row) => row.user_id === user.id)
    .reverse()

/**
 * Changes the user's credits and adds an entry to the ledger. Credits must not be changed in another way, or the
 * ledger would have gaps.
 */
export function changeCredits(store: Store, user: UserRow, delta: number, consume_name: string, remark = '') {
  if (!delta) return
  const balance_before = user.word_count
  user.word_count += delta
  addRow(store.wordLogs, {
    user_id: user.id,
    consume_name,
    created_at: timeText(),
    delta,
    balance_before,
    balance_after: user.word_count,
    remark,
  })
}

/**
 * Changes the user's 啾币 (coins for gifts and bounties) and adds an entry to their ledger. Frozen 啾币 are reserved for
 * bounties.
 */
export function changeChirps(
  store: Store,
  user: UserRow,
  description: string,
  { available = 0, frozen = 0 }: Partial<ChirpBalance>,
) {
  const balance = chirpsOf(store, user)
  balance.available += available
  balance.frozen += frozen
  addRow(store.chirpLedger, {
    user_id: user.id,
    description,
    created_at: timeText(),
    available_delta: available,
    available_after: balance.available,
    frozen_delta: frozen,
  })
}

export const chirpsOf = (store: Store, user: UserRow) =>
  (store.chirpBalances[user.id] ??= { available: 0, frozen: 0 })
