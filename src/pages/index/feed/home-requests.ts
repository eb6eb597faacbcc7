import { articleCalls } from '@/api/calls/articles'
import { discoveryCalls } from '@/api/calls/discovery'
import type { FeedCalls } from '@/components/feed/lists/feed-calls'

export const homeRequests: FeedCalls = {
  sources: (page, before, fields) => discoveryCalls.getFeedEntries(page, '', before, fields),
  topics: (before, fields) => discoveryCalls.getCommunityFeed('circle', '', before, true, fields),
  circle: discoveryCalls.getCircleFeed,
  homePins: discoveryCalls.getHomePins,
  circlePins: discoveryCalls.getCirclePins,
  features: discoveryCalls.getRecommendedEntries,
  banners: articleCalls.getBanners,
}
