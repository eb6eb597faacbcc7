import { articleCalls } from '@/api/calls/articles'
import { discoveryCalls } from '@/api/calls/discovery'
import type { FeedCalls } from '@/components/feed/lists/feed-calls'

export const homeRequests: FeedCalls = {
  sources: (page, before, fields) => discoveryCalls.writingSources(page, '', before, fields),
  topics: (before, fields) => discoveryCalls.writingFeed('circle', '', before, true, fields),
  circle: discoveryCalls.writingCircleFeed,
  homePins: discoveryCalls.writingHomePins,
  circlePins: discoveryCalls.writingCirclePins,
  features: discoveryCalls.writingFeatures,
  banners: articleCalls.getBanners,
}
