import { articleCalls } from '@/api/calls/articles'
import { discoveryCalls } from '@/api/calls/discovery'
import type { FeedApi } from '@/components/feed/lists/feed-api'

export const homeRequests: FeedApi = {
  articlesAndWorks: (page, before, fields) => discoveryCalls.getFeedEntries(page, '', before, fields),
  topics: (before, fields) => discoveryCalls.getCommunityFeed('circle', '', before, true, fields),
  circle: discoveryCalls.getCircleFeed,
  homePins: discoveryCalls.getHomePins,
  circlePins: discoveryCalls.getCirclePins,
  tipsAndCalls: discoveryCalls.getTipsAndCalls,
  banners: articleCalls.getBanners,
}
