import type { MallAddress } from '@/api/records/points-mall'

export const fullAddress = ({ province, city, district, detail }: Partial<MallAddress>) =>
  [province, city, district, detail].join('')

/** The service writes the mark in several ways. */
export const withMark = (address: MallAddress): MallAddress => ({
  ...address,
  is_default: Number(address.is_default) === 1 ? 1 : 0,
})
