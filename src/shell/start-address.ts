import { parseAddress } from '@/platform/address'
import { pageEntry, reLaunch } from '@/platform/pages'
import { pageTable } from './page-table'

/** Opens the page that an address names: at the start, after a reload, or typed into the browser. */
export function openStartAddress(address: string) {
  const { path, query } = parseAddress(address)
  return pageEntry(path) ? reLaunch(path, query) : reLaunch(pageTable[0]!.path)
}
