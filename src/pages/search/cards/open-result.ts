import { navigateTo } from '@/platform/pages'
import { openCommunityTarget } from '@/shell/link-router'
import type { SearchResultItem } from '../sources/search-result-item'

export function openResult({ _communityPage, _route }: SearchResultItem) {
  if (_communityPage) openCommunityTarget(_communityPage, { requireAuth: false })
  else if (_route) navigateTo(_route).catch(() => {})
}
