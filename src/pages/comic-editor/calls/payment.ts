import { recordOrEmpty } from '@/api/replies'
import { getStorage, setStorage } from '@/platform/storage'
import { readUser } from '@/shell/session'

interface StoredPayment {
  token: string
  at: number
}
type StoredPayments = Record<string, StoredPayment | undefined>

const lifetimeMs = 30 * 60_000
const isValid = (payment?: StoredPayment) => payment !== undefined && Date.now() - payment.at < lifetimeMs

/** Tokens that prove payments, by user. Only used if they cannot be stored on the device because it is full. */
const paymentsInMemory = new Map<string, StoredPayments>()

/**
 * Returns functions that read and write the token which proves the payment for one request. If the request fails, the
 * user can send it again within half an hour without paying twice, even after a restart of the app.
 */
export function paymentStoreFor(requestKey: string) {
  const key = `comic_payments:${readUser()?.id ?? ''}`
  const read = (): StoredPayments => paymentsInMemory.get(key) ?? recordOrEmpty(getStorage(key))

  function write(payment?: StoredPayment) {
    const all = Object.entries({ ...read(), [requestKey]: payment }).filter(([, payment]) => isValid(payment))
    const payments = Object.fromEntries(all)
    try {
      setStorage(key, payments)
      paymentsInMemory.delete(key)
    } catch {
      paymentsInMemory.set(key, payments)
    }
  }

  return {
    token() {
      const payment = read()[requestKey]
      return isValid(payment) ? payment!.token : undefined
    },
    store: (token: string) => write({ token, at: Date.now() }),
    clear: () => write(),
  }
}

export type PaymentStore = ReturnType<typeof paymentStoreFor>
