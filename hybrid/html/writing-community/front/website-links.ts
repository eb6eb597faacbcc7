import type { FeedLinks } from '@/components/feed/feed-links'
import { formatAddress, type QueryValues } from '@/platform/address'
import { supportArticleId } from '@/shell/documents'
import type { HomeRow } from '@/view-modules/feed/rows'
import { sectionLink } from '../routes'
import { callTargetUrl } from '../shared/submission-call-link'
import { isSignedIn } from './signed-in'

const address = (path: string, query?: QueryValues) => `#${formatAddress(path, query)}`
const postAddress = ({ kind, id }: HomeRow, answer?: HomeRow['answer_id']) =>
  address('writing', { kind, post: id, answer: (kind === 'discussion' && answer) || null })

function rowAddress(row: HomeRow) {
  if (row.isLegacy || row.layout === 'oc') return address(`${row.kind}/${row.id}`)
  if (!row.feature_kind) return postAddress(row, row.answer_id)
  return row.feature_kind === 'call'
    ? `#${sectionLink('calls', { call: row.id })}`
    : callTargetUrl(row.target_url)
}

function authorAddress(row: HomeRow) {
  const { isLegacy, kind, author_id, creator_profile_id } = row
  if (isLegacy && kind === 'article' && Number(creator_profile_id) > 0)
    return address(`creator/${creator_profile_id}`)
  if (Number(author_id) > 0) return address(`user/${author_id}`, { tab: isLegacy ? null : 'community' })
  return ''
}

/** The links of the feed on the website, where each page has an address such as `#/article/5`. */
export const websiteLinks: FeedLinks = {
  row: rowAddress,
  topic: (row) => postAddress(row),
  author: authorAddress,
  section: (section) => address('', { section: section === 'recommend' ? null : section }),
  community: (kind) => `#${sectionLink(kind)}`,
  composer: `#${sectionLink('discussion', { compose: 1 })}`,
  searchPage: (inCircle) => address('search', { type: inCircle ? 'circle' : 'all' }),
  freeCredits: address(`article/${supportArticleId}`),
  get messages() {
    return address(isSignedIn() ? 'message-center' : 'login')
  },
}
