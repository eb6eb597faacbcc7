import { articleCalls } from '@/api/calls/articles'
import { discoveryCalls } from '@/api/calls/discovery'
import type { FeedApi } from '@/components/feed/lists/feed-api'

export const homeRequests: FeedApi = {
  articlesAndWorks: (page, before, fields) => discoveryCalls.writingSources(page, '', before, fields),
  topics: (before, fields) => discoveryCalls.writingFeed('circle', '', before, true, fields),
  circle: discoveryCalls.writingCircleFeed,
  homePins: discoveryCalls.writingHomePins,
  circlePins: discoveryCalls.writingCirclePins,
  tipsAndCalls: discoveryCalls.writingFeatures,
  banners: articleCalls.getBanners,
}
