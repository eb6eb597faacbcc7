import { computed, proxyRefs, shallowRef, type Ref } from 'vue'
import type { Banner } from '@/api/records/article'
import type { ListedPost } from '@/api/records/writing-community'
import { tipAndCallRows, homePinRows, recommendedRows, type HomeRow } from '@/view-modules/feed/rows'
import { storeWritingSupplements, writingSupplementContext } from '@/view-modules/feed/supplements'
import type { FeedApi } from './feed-api'
import type { FeedHistories } from './histories'
import { useFeed, type FeedList, type LoadOptions } from './useFeed'
import { usePosts } from './usePosts'
import { useArticlesAndWorks } from './useArticlesAndWorks'
import { singleReplyList } from './single-reply-list'

/**
 * The feed of the section 推荐, which mixes articles, topics, works, calls for submissions and guides. Also loads the
 * banners above it.
 */
export function useRecommended(feedApi: FeedApi, histories: FeedHistories, banners: Ref<Banner[]>) {
  const supplementContext = shallowRef(writingSupplementContext())
  /**
   * The context for the rows that are being loaded. It contains, for example, the works that the user has already
   * seen. It replaces `supplementContext` only when the new rows are shown, so that the old rows do not change
   * before.
   */
  let nextSupplementContext = supplementContext.value
  /** Keys of the rows that the user may have read. They stay in place when more rows arrive. */
  const keptKeys = shallowRef<string[]>([])
  const pins = shallowRef<HomeRow[]>([])
  const tipsAndCalls = shallowRef<HomeRow[]>([])
  const postWeight = shallowRef(2)

  function applyNextContext(kind: LoadOptions['kind']) {
    if (kind === 'more' || supplementContext.value === nextSupplementContext) return
    supplementContext.value = nextSupplementContext
    keptKeys.value = []
  }
  const articlesAndWorks = useArticlesAndWorks(
    feedApi.articlesAndWorks,
    histories.articles,
    () => nextSupplementContext,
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
      articlesAndWorks: [...articlesAndWorks.articles.value, ...articlesAndWorks.works.value],
      tipsAndCalls: tipsAndCalls.value,
    }
    return recommendedRows(lists, keptKeys.value, postWeight.value, supplementContext.value)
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
    nextSupplementContext = writingSupplementContext(seed)
    const isRefresh = kind === 'refresh'
    const refreshSeed = isRefresh ? seed : undefined
    return [
      articles,
      isRefresh ? topics : optionalTopics,
      singleReplyList(
        () => feedApi.homePins(refreshSeed),
        (list: ListedPost[]) => homePinRows(list, feedApi.keepsPinOrder),
        pins,
      ),
      singleReplyList(
        () => feedApi.banners(refreshSeed),
        (list: Banner[]) => list,
        banners,
      ),
      singleReplyList(() => feedApi.tipsAndCalls(refreshSeed), tipAndCallRows, tipsAndCalls),
    ]
  }

  const feed = useFeed({
    rows,
    hasMore: computed(() => Boolean(articlesAndWorks.nextCursor.value || posts.nextCursor.value)),
    listsToLoad,
    keepPositions(count = rows.value.length) {
      keptKeys.value = rows.value.slice(0, Math.max(count, keptKeys.value.length)).map(({ key }) => key)
    },
    onLoaded: () => storeWritingSupplements(rows.value),
  })
  return proxyRefs({ feed, loading: feed.busy, posts: posts.rows, features: tipsAndCalls, supplementContext })
}
