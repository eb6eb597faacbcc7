import { navigateTo } from '@/platform/pages'
import { openCommunityKind } from '@/shell/link-router'
import type { SearchResultItem } from '../sources/search-result-item'

export function openResult({ _writingPage, _route }: SearchResultItem) {
  if (_writingPage) openCommunityKind(_writingPage, { requireAuth: false })
  else if (_route) navigateTo(_route).catch(() => {})
}
