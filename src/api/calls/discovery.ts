import type { QueryValues } from '@/platform/address'
import { getStorage } from '@/platform/storage'
import { address, get, post, quiet, record, seconds, seeded } from '../call-builders'
import { serviceClient } from '../service-client'

/** The community's own addresses get no login by themselves; ranked lists are made for their reader. */
function communityList(
  action: string,
  query: QueryValues,
  cursor: string,
  signed: boolean,
  extra?: QueryValues,
) {
  const token = signed && getStorage('token')
  return serviceClient.get(address('writing_community.php', action, { ...query, before: cursor || null }), {
    headers: token ? { Authorization: `Bearer ${token}` } : {},
    ...(extra && { params: extra, ...seconds(12) }),
  })
}

export const discoveryCalls = {
  getDiscoverHomeData: get('discover.php', 'get_home_data')(),
  getDiscoverBanners: get('discover.php', 'get_banners')(),
  getCoCreateFeed: get('discover.php', 'get_co_create_feed')(record),
  getDiscoverFilterOptions: get('discover.php', 'get_filter_options')((type: string) => ({ type })),
  getDiscoverRankings: (type = 'hot', category = 'all', limit = 10) =>
    serviceClient.get(address('discover.php', 'get_rankings', { type, category, limit })),
  getDailyRecommendations: get('discover.php', 'get_daily_recommendations')((batch = 0) => ({ batch })),
  getRecommendFeed: get('recommendation.php', 'get_feed')(record),
  recordRecommendInteraction: post('recommendation.php', 'record_interaction', quiet)(record),
  recordRecommendImpressions: post('recommendation.php', 'record_impressions')(record),

  writingSources: (page: number, keyword = '', cursor = '', extra?: QueryValues) =>
    serviceClient.get(
      address('discover.php', 'get_writing_sources', {
        page,
        keyword,
        ...extra,
        article_before: cursor || null,
      }),
      extra && seconds(12),
    ),
  writingFeatures: seeded('writing_community.php', 'features'),
  writingHomePins: seeded('writing_community.php', 'home_pins'),
  writingCirclePins: seeded('writing_community.php', 'circle_pins'),
  searchWritingCalls: (q = '', page = 1, limit = 10) =>
    serviceClient.get(address('writing_community.php', 'calls', { q, page, limit })),
  writingCircleFeed: (cursor = '', extra?: QueryValues) =>
    communityList('circle_feed', { kind: 'circle', ranked: 1 }, cursor, true, extra),
  writingActivity: (mine: string, cursor = '') => communityList('list', { kind: 'all', mine }, cursor, true),
  writingFeed: (kind: string, text = '', cursor = '', ranked = kind === 'all', extra?: QueryValues) =>
    communityList('list', { kind, q: text, ranked: Number(ranked) }, cursor, ranked, extra),
}
