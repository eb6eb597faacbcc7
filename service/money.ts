import type {
  BankCard,
  ChirpLedgerEntry,
  PurchaseRecord,
  WithdrawalRecord,
  WordLogEntry,
} from '../src/api/records/wallet.ts'
import { addRow, rowsOf, type Table } from './rows.ts'
import type { Store, UserRow } from './store.ts'
import { timeText } from './times.ts'

interface Owned {
  id: number
  user_id: number
}
export type BankCardRow = BankCard &
  Owned & {
    /** Its holder has proved who they are. */
    is_verified: boolean
  }
export type WithdrawalRow = WithdrawalRecord & Owned
export type PurchaseRow = PurchaseRecord & Owned
export type WordLogRow = WordLogEntry & Owned
export type ChirpRow = ChirpLedgerEntry & Owned

/** What can be spent, and what is held back until something is settled. */
export interface ChirpBalance {
  available: number
  frozen: number
}

/** Rows of one user, the latest first. */
export const ownedBy = <Row extends Owned>(table: Table<Row>, user: UserRow) =>
  rowsOf(table)
    .filter((row) => row.user_id === user.id)
    .reverse()

/** Every change of a word balance goes through here, so that the user finds it in the ledger. */
export function changeWords(store: Store, user: UserRow, delta: number, consume_name: string, remark = '') {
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

/** The same for 啾币. */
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

export const yuan = (amount: number) => amount.toFixed(2)
