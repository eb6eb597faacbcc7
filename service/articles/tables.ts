import { seedArticles } from './seed/articles.ts'
import { seedBanners } from './seed/banners.ts'
import { seedArticleComments } from './seed/comments.ts'
import { seedMarks } from './seed/marks.ts'

export function articleTables() {
  const articles = seedArticles()
  const articleComments = seedArticleComments(articles)
  return {
    articles,
    articleComments,
    banners: seedBanners(),
    ...seedMarks(articles, articleComments),
  }
}
