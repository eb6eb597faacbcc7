import { computed, proxyRefs, shallowRef, type Ref } from 'vue'
import type { Banner } from '@/api/records/article'
import type { WritingPost } from '@/api/records/writing-community'
import { featureRows, homePinRows, recommendedRows, type HomeRow } from '@/view-modules/feed/rows'
import { storeWritingSupplements, writingSupplementContext } from '@/view-modules/feed/supplements'
import type { FeedCalls } from './feed-calls'
import type { Histories } from './histories'
import { useFeed, type FeedSource, type Load } from './useFeed'
import { usePosts } from './usePosts'
import { useSources } from './useSources'
import { wholeList } from './whole-list'

/** The feed of articles, topics, works, calls and guides, and the banners above it. */
export function useRecommended(calls: FeedCalls, histories: Histories, banners: Ref<Banner[]>) {
  const context = shallowRef(writingSupplementContext())
  /** Of the newest load: the feed goes by it as soon as its rows are there. */
  let nextContext = context.value
  /** Keys of the rows that stay where they are. */
  const placed = shallowRef<string[]>([])
  const pins = shallowRef<HomeRow[]>([])
  const features = shallowRef<HomeRow[]>([])
  const mix = shallowRef(2)

  function reorder(kind: Load['kind']) {
    if (kind === 'more' || context.value === nextContext) return
    context.value = nextContext
    placed.value = []
  }
  const sources = useSources(calls.sources, histories.articles, () => nextContext, reorder)
  const posts = usePosts({
    history: histories.topics,
    fetch: calls.topics,
    idOf: ({ id }) => String(id),
    onShown(data, kind) {
      reorder(kind)
      mix.value = Math.max(1, Number(data.mix) || 2)
    },
  })

  const rows = computed(() => {
    const lists = {
      pins: pins.value,
      posts: posts.rows.value,
      sources: [...sources.articles.value, ...sources.works.value],
      features: features.value,
    }
    return recommendedRows(lists, placed.value, mix.value, context.value)
  })

  function sourcesOf(kind: Load['kind'], seed: string): FeedSource[] {
    const articles = { ask: sources.ask, failure: '文章与 OC 暂时无法加载' }
    const topics = { ask: posts.ask, failure: '创作圈暂时无法加载' }
    /** Where the articles go on, there is something to read without them. */
    const quietTopics = { ask: posts.ask }
    if (kind === 'more') {
      if (!sources.next.value) return [topics]
      return posts.next.value ? [articles, quietTopics] : [articles]
    }
    nextContext = writingSupplementContext(seed)
    const isRefresh = kind === 'refresh'
    const ofRefresh = isRefresh ? seed : undefined
    return [
      articles,
      isRefresh ? topics : quietTopics,
      wholeList(
        () => calls.homePins(ofRefresh),
        (list: WritingPost[]) => homePinRows(list, calls.keepsPinOrder),
        pins,
      ),
      wholeList(
        () => calls.banners(ofRefresh),
        (list: Banner[]) => list,
        banners,
      ),
      wholeList(() => calls.features(ofRefresh), featureRows, features),
    ]
  }

  const feed = useFeed({
    rows,
    hasMore: computed(() => Boolean(sources.next.value || posts.next.value)),
    sourcesOf,
    keepPlaces(count = rows.value.length) {
      placed.value = rows.value.slice(0, Math.max(count, placed.value.length)).map(({ key }) => key)
    },
    onLoaded: () => storeWritingSupplements(rows.value),
  })
  return proxyRefs({ feed, loading: feed.busy, posts: posts.rows, features, context })
}
