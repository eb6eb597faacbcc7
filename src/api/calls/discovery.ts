import type { QueryValues } from '@/platform/address'
import { getStorage } from '@/platform/storage'
import {
  address,
  get,
  post,
  noLoadingIndicator,
  timeoutSeconds,
  getFeedPart,
  fieldsOf,
} from '../call-builders'
import type { DiscoverBanner, DiscoverFeedItem } from '../records/discover-feed'
import type { PublicLibrary } from '../records/library'
import type { OcCharacter } from '../records/oc-character'
import type { CursorPage, Id, PageLimitQuery, ListPage } from '../records/reply'
import type { StoryDetail, World } from '../records/world'
import type { WritingCall, WritingFeature, ListedPost, WritingSource } from '../records/writing-community'
import { serviceClient } from '../service-client'

type CoCreatedWork = OcCharacter | World | StoryDetail
interface CoCreatedQuery extends PageLimitQuery {
  type?: string
  sort: string
  keyword: string
  /** The chosen filters: the JSON text of a record with one value for each filter. */
  filters?: string
}

interface RecommendedQuery extends PageLimitQuery {
  /**
   * Empty in the first request. The service replies with an id, which all later requests send, even if the list is
   * reloaded.
   */
  session_id: string
  /**
   * The ids of the last 300 cards in the list, separated by commas. The service leaves these cards out. Empty for the
   * first page.
   */
  exclude_ids: string
}

interface Interaction {
  content_type: string
  content_id: Id
  action: string
  duration_ms?: number
}

interface FilterGroup {
  key: string
  options?: { value?: Id; label?: string }[]
}
type FilterGroups = Partial<Record<'groups' | 'list' | 'options' | 'categories', FilterGroup[]>>

/**
 * Loads a list of posts from the writing community. `serviceClient` sends no login token to this address, so the
 * token is added here for lists that depend on the user.
 */
function loadCommunityList(
  action: string,
  query: QueryValues,
  cursor: string,
  sendsLogin: boolean,
  refreshParams?: QueryValues,
) {
  const token = sendsLogin && getStorage('token')
  return serviceClient.get<CursorPage<ListedPost>>(
    address('writing_community.php', action, { ...query, before: cursor || null }),
    {
      headers: token ? { Authorization: `Bearer ${token}` } : {},
      ...(refreshParams && { params: refreshParams, ...timeoutSeconds(12) }),
    },
  )
}

export const discoveryCalls = {
  getDiscoverHomeData: get<{ banners?: DiscoverBanner[] }>('discover.php', 'get_home_data')(),
  getDiscoverBanners: get<{ banners?: DiscoverBanner[] }>('discover.php', 'get_banners')(),
  getCoCreateFeed: get<ListPage<CoCreatedWork>>(
    'discover.php',
    'get_co_create_feed',
  )(fieldsOf<CoCreatedQuery>()),
  getDiscoverFilterOptions: get<FilterGroups>(
    'discover.php',
    'get_filter_options',
  )((type: string) => ({ type })),
  getDiscoverRankings: (type = 'hot', category = 'all', limit = 10) =>
    serviceClient.get<ListPage<PublicLibrary>>(
      address('discover.php', 'get_rankings', { type, category, limit }),
    ),
  getDailyRecommendations: get<{ libraries?: PublicLibrary[]; batch?: number }>(
    'discover.php',
    'get_daily_recommendations',
  )((batch = 0) => ({ batch })),
  getRecommendFeed: get<ListPage<DiscoverFeedItem> & { session_id?: string }>(
    'recommendation.php',
    'get_feed',
  )(fieldsOf<RecommendedQuery>()),
  recordRecommendInteraction: post(
    'recommendation.php',
    'record_interaction',
    noLoadingIndicator,
  )(fieldsOf<Interaction>()),
  recordRecommendImpressions: post(
    'recommendation.php',
    'record_impressions',
  )(fieldsOf<{ items: unknown[] }>()),

  writingSources: (page: number, keyword = '', cursor = '', refreshParams?: QueryValues) =>
    serviceClient.get<Record<string, WritingSource>>(
      address('discover.php', 'get_writing_sources', {
        page,
        keyword,
        ...refreshParams,
        article_before: cursor || null,
      }),
      refreshParams && timeoutSeconds(12),
    ),
  writingFeatures: getFeedPart<WritingFeature[]>('writing_community.php', 'features'),
  writingHomePins: getFeedPart<ListedPost[]>('writing_community.php', 'home_pins'),
  writingCirclePins: getFeedPart<ListedPost[]>('writing_community.php', 'circle_pins'),
  searchWritingCalls: (q = '', page = 1, limit = 10) =>
    serviceClient.get<ListPage<WritingCall>>(address('writing_community.php', 'calls', { q, page, limit })),
  writingCircleFeed: (cursor = '', refreshParams?: QueryValues) =>
    loadCommunityList('circle_feed', { kind: 'circle', ranked: 1 }, cursor, true, refreshParams),
  writingActivity: (activityKind: string, cursor = '') =>
    loadCommunityList('list', { kind: 'all', mine: activityKind }, cursor, true),
  writingFeed: (kind: string, text = '', cursor = '', ranked = kind === 'all', refreshParams?: QueryValues) =>
    loadCommunityList('list', { kind, q: text, ranked: Number(ranked) }, cursor, ranked, refreshParams),
}
