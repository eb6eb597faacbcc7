import { inject, provide, type InjectionKey } from 'vue'
import { api } from '@/api'
import { usePage } from '@/platform/page-hooks'
import { useArticle } from './article/useArticle'
import { useReactions } from './article/useReactions'
import { useViewRecord } from './article/useViewRecord'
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

  const article = useArticle(articleId)
  useViewRecord(article.article)

  const scrollTo = useScrollTarget('content')
  const comments = useComments(
    { articleId, changeCommentCount: article.changeCommentCount, scrollTo },
    query.comment,
  )

  return {
    articleId,
    ...article,
    ...useReactions(articleId, article.article),
    ...useShare(articleId),
    report: useReport(articleId),
    scrollTo,
    comments,
    posting: usePosting({ articleId, loadArticle: article.loadArticle, comments }),
  }
}

const key: InjectionKey<ReturnType<typeof createArticlePage>> = Symbol('article')

export function provideArticlePage() {
  const page = createArticlePage()
  provide(key, page)
  return page
}

export const useArticlePage = () => inject(key)!
