import type { MallAddress } from '@/api/records/points-mall'

export const addressFields = ['receiver', 'phone', 'province', 'city', 'district', 'detail'] as const

export const fullAddress = ({ province, city, district, detail }: Partial<MallAddress>) =>
  [province, city, district, detail].join('')

/**
 * Converts an address of the service to `MallAddress`. The service leaves out empty fields, and sends some texts as
 * numbers and `is_default` as a text.
 */
export function readAddress(serviceAddress: MallAddress): MallAddress {
  const address: MallAddress = {
    ...serviceAddress,
    is_default: Number(serviceAddress.is_default) === 1 ? 1 : 0,
  }
  for (const name of addressFields) address[name] = String(serviceAddress[name] ?? '')
  return address
}
