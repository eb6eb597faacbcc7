import { computed, proxyRefs, shallowRef, type Ref } from 'vue'
import type { Banner } from '@/api/records/article'
import type { ListedPost } from '@/api/records/writing-community'
import { featureRows, homePinRows, recommendedRows, type HomeRow } from '@/view-modules/feed/rows'
import { rememberSupplements, writingSupplementContext } from '@/view-modules/feed/supplements'
import type { FeedApi } from './feed-api'
import type { FeedHistories } from './histories'
import { useFeed, type FeedList, type LoadOptions } from './useFeed'
import { usePosts } from './usePosts'
import { useArticlesAndWorks } from './useArticlesAndWorks'
import { wholeList } from './whole-list'

/**
 * The feed of the section 推荐, which mixes articles, topics, works, calls for submissions and guides. Also loads the
 * banners above it.
 */
export function useRecommended(feedApi: FeedApi, histories: FeedHistories, banners: Ref<Banner[]>) {
  const context = shallowRef(writingSupplementContext())
  /**
   * `context` belongs to the rows on the screen. It contains, for example, the works that the user had seen before.
   * When the feed is loaded again, `nextContext` is sent with the request, and replaces `context` when the new rows
   * are shown.
   */
  let nextContext = context.value
  /** Keys of the rows that the user may have read. They stay in place when more rows arrive. */
  const fixedKeys = shallowRef<string[]>([])
  const pins = shallowRef<HomeRow[]>([])
  const features = shallowRef<HomeRow[]>([])
  const postWeight = shallowRef(2)

  function applyNextContext(kind: LoadOptions['kind']) {
    if (kind === 'more' || context.value === nextContext) return
    context.value = nextContext
    fixedKeys.value = []
  }
  const articlesAndWorks = useArticlesAndWorks(
    feedApi.articlesAndWorks,
    histories.articles,
    () => nextContext,
    applyNextContext,
  )
  const posts = usePosts({
    history: histories.topics,
    fetch: feedApi.topics,
    idOf: ({ id }) => String(id),
    onShown(data, kind) {
      applyNextContext(kind)
      postWeight.value = Math.max(1, Number(data.mix) || 2)
    },
  })

  const rows = computed(() => {
    const lists = {
      pins: pins.value,
      posts: posts.rows.value,
      sources: [...articlesAndWorks.articles.value, ...articlesAndWorks.works.value],
      features: features.value,
    }
    return recommendedRows(lists, fixedKeys.value, postWeight.value, context.value)
  })

  function listsToLoad(kind: LoadOptions['kind'], seed: string): FeedList[] {
    const articles = { load: articlesAndWorks.load, failureText: '文章与 OC 暂时无法加载' }
    const topics = { load: posts.load, failureText: '创作圈暂时无法加载' }
    /**
     * Without a `failureText`, no error is shown if the topics cannot be loaded: the user can still read articles.
     */
    const optionalTopics = { load: posts.load }
    if (kind === 'more') {
      if (!articlesAndWorks.nextCursor.value) return [topics]
      return posts.nextCursor.value ? [articles, optionalTopics] : [articles]
    }
    nextContext = writingSupplementContext(seed)
    const isRefresh = kind === 'refresh'
    const refreshSeed = isRefresh ? seed : undefined
    return [
      articles,
      isRefresh ? topics : optionalTopics,
      wholeList(
        () => feedApi.homePins(refreshSeed),
        (list: ListedPost[]) => homePinRows(list, feedApi.keepsPinOrder),
        pins,
      ),
      wholeList(
        () => feedApi.banners(refreshSeed),
        (list: Banner[]) => list,
        banners,
      ),
      wholeList(() => feedApi.tipsAndCalls(refreshSeed), featureRows, features),
    ]
  }

  const feed = useFeed({
    rows,
    hasMore: computed(() => Boolean(articlesAndWorks.nextCursor.value || posts.nextCursor.value)),
    listsToLoad,
    fixPositions(count = rows.value.length) {
      fixedKeys.value = rows.value.slice(0, Math.max(count, fixedKeys.value.length)).map(({ key }) => key)
    },
    onLoaded: () => rememberSupplements(rows.value),
  })
  return proxyRefs({ feed, loading: feed.busy, posts: posts.rows, features, context })
}
