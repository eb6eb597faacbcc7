import { withoutLogin, pageOf, Refusal, type Endpoint, type OpenCall, type Store } from '../../core/call.ts'
import { toggleMark } from '../../core/marks.ts'
import { searchRows, rowsOf } from '../../core/rows.ts'
import type { ArticleRow } from '../rows.ts'

/** The replies about articles have a `success` field in addition to the usual `code`. */
const success = (values: object) => ({ code: 200, success: true, ...values })

function pageReply({ query }: OpenCall, rows: ArticleRow[]) {
  const { list, ...paging } = pageOf(rows, query, 10)
  return success({ data: list, ...paging })
}

const byNewest = (one: ArticleRow, other: ArticleRow) => other.created_at.localeCompare(one.created_at)
const byViews = (one: ArticleRow, other: ArticleRow) => other.view_count - one.view_count

function articleOf(store: Store, id: unknown) {
  const article = store.articles[String(id)]
  if (!article) throw new Refusal('文章不存在', 404)
  return article
}

export const articles: Endpoint = {
  list: withoutLogin((call) => {
    const { category, orderby } = call.query
    const rows = rowsOf(call.store.articles).filter(
      (row) => !category || [row.section, ...row.category.split('#')].includes(category),
    )
    return pageReply(call, rows.sort(orderby === 'hot' ? byViews : byNewest))
  }),

  get_hot: withoutLogin((call) => pageReply(call, rowsOf(call.store.articles).sort(byViews))),

  search: withoutLogin((call) =>
    pageReply(
      call,
      searchRows(rowsOf(call.store.articles), call.query.keyword, (row) => [row.title, row.category]),
    ),
  ),

  detail: withoutLogin(({ store, query }) => success({ data: articleOf(store, query.id) })),

  // For guests, the two replies below are always false.
  check_like: withoutLogin(({ store, user, query }) =>
    success({ is_liked: Boolean(store.likes[`${user?.id}:${query.article_id}`]) }),
  ),
  check_favorite: withoutLogin(({ store, user, query }) =>
    success({ is_favorite: Boolean(store.favorites[`${user?.id}:${query.article_id}`]) }),
  ),

  like: ({ store, user, body }) => {
    const article = articleOf(store, body.article_id)
    const key = `${user.id}:${article.id}`
    const isLiked = toggleMark(store.likes, key)
    article.like_count += isLiked ? 1 : -1
    return success({ is_liked: isLiked, msg: isLiked ? '点赞成功' : '已取消点赞' })
  },

  favorite: ({ store, user, body }) => {
    const key = `${user.id}:${articleOf(store, body.article_id).id}`
    const isFavorite = toggleMark(store.favorites, key)
    return success({ is_favorite: isFavorite, msg: isFavorite ? '收藏成功' : '已取消收藏' })
  },

  share: withoutLogin(({ store, body }) =>
    success({ share_url: `/article/${articleOf(store, body.article_id).id}` }),
  ),
}
