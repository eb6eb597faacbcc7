import { inject, provide, type InjectionKey } from 'vue'
import { api } from '@/api'
import { usePage } from '@/platform/page-hooks'
import { useArticle } from './article/useArticle'
import { useReactions } from './article/useReactions'
import { useViewTracking } from './article/useViewTracking'
import { useComments } from './comments/useComments'
import { usePosting } from './comments/usePosting'
import { useReport } from './report/useReport'
import { useShare } from './share/useShare'
import { useScrollTarget } from './useScrollTarget'

/** The state of an open article. Its components read it through `useArticlePage`. */
function createArticlePage() {
  const { query } = usePage()
  const { id: articleId = '' } = query
  if (articleId && query.share) api.recordShareVisit(articleId, query.share).catch(() => {})

  const articleState = useArticle(articleId)
  useViewTracking(articleState.article)

  const scrollTo = useScrollTarget('content')
  const comments = useComments(
    { articleId, changeCommentCount: articleState.changeCommentCount, scrollTo },
    query.comment,
  )

  return {
    articleId,
    ...articleState,
    ...useReactions(articleId, articleState.article),
    ...useShare(articleId),
    report: useReport(articleId),
    scrollTo,
    comments,
    composers: usePosting({ articleId, loadArticle: articleState.loadArticle, comments }),
  }
}

const key: InjectionKey<ReturnType<typeof createArticlePage>> = Symbol('article')

export function provideArticlePage() {
  const page = createArticlePage()
  provide(key, page)
  return page
}

export const useArticlePage = () => inject(key)!
