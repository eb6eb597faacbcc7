import {
  address,
  idAs,
  del,
  get,
  multipart,
  idAndPageAs,
  post,
  noLoadingIndicator,
  anyFields,
  getFeedPart,
  fieldsOf,
} from '../call-builders'
import type { OwnComment, OwnFavorite, OwnLike } from '../records/activity'
import type {
  Article,
  ArticleComment,
  Banner,
  NewArticleComment,
  NewArticleReply,
  Notice,
} from '../records/article'
import type { Id, ListPage, PageSizeQuery, ToggleReply } from '../records/reply'
import { serviceClient } from '../service-client'

/** The service sends either a plain list or a record that contains the list. The type allows both. */
type ArticleList = Article[] & ListPage<Article>

interface ArticleQuery {
  page?: number
  /** The number of articles per page. The service accepts `pageSize` or `limit`. */
  pageSize?: number
  limit?: number
  category?: string
  status?: 'published'
  orderby?: 'hot'
}

type LikeState = Pick<ToggleReply, 'is_liked'>
type FavoriteState = Pick<ToggleReply, 'is_favorite'>

interface Report {
  article_id: Id
  reason: string
  description: string
}

export const articleCalls = {
  getArticles: get<ArticleList>('articles.php', 'list')(fieldsOf<ArticleQuery>()),
  getArticleDetail: get<Article>('articles.php', 'detail')(idAs('id')),
  getArticle: get<Article>('articles.php', 'detail')(idAs('id')),
  getHotArticles: get<ArticleList>('articles.php', 'get_hot')((limit = 5) => ({ limit })),
  searchArticles: (keyword: string, page = 1, pageSize = 10) =>
    serviceClient.get<ArticleList>(address('articles.php', 'search', { keyword, page, pageSize })),
  checkLike: get<LikeState>('articles.php', 'check_like')(idAs('article_id')),
  likeArticle: post<LikeState>('articles.php', 'like')(idAs('article_id')),
  checkFavorite: get<FavoriteState>('articles.php', 'check_favorite')(idAs('article_id')),
  favoriteArticle: post<FavoriteState>('articles.php', 'favorite')(idAs('article_id')),
  shareArticle: (article_id: Id, share_type = 'copy') =>
    post<{ share_url?: string }>('articles.php', 'share')(anyFields)({ article_id, share_type }),
  createArticle: post('articles.php', 'create')(anyFields),
  updateArticle: post('articles.php', 'update')(anyFields),
  deleteArticle: del('articles.php', 'delete')(idAs('id')),
  uploadArticleImage: post('articles.php', 'upload', multipart)((file: Blob) => ({ file })),
  getComments: get<ListPage<ArticleComment>>('creator.php', 'get_comments')(idAndPageAs('article_id', 20)),
  getCommentReplies: get<ListPage<ArticleComment>>(
    'creator.php',
    'get_comment_replies',
  )(idAndPageAs('comment_id', 20)),
  getMyComments: get<ListPage<OwnComment>>('creator.php', 'get_my_comments')(fieldsOf<PageSizeQuery>()),
  getMyLikes: get<ListPage<OwnLike>>('creator.php', 'get_my_likes')(fieldsOf<PageSizeQuery>()),
  getMyFavorites: get<ListPage<OwnFavorite>>('creator.php', 'get_my_favorites')(fieldsOf<PageSizeQuery>()),
  // No loading indicator: the page itself shows that the new comment or reply is being reviewed.
  addComment: post('creator.php', 'add_comment', noLoadingIndicator)(fieldsOf<NewArticleComment>()),
  submitReply: post<{ status?: number }>(
    'creator.php',
    'submit_reply',
    noLoadingIndicator,
  )(fieldsOf<NewArticleReply>()),
  likeComment: post<Pick<ArticleComment, 'is_liked' | 'like_count'>>(
    'creator.php',
    'like_comment',
  )(idAs('comment_id')),
  deleteMyComment: (comment_id: Id, article_id: Id) =>
    post('creator.php', 'delete_my_comment')(anyFields)({ comment_id, article_id }),
  reportComment: post('creator.php', 'report_comment')(fieldsOf<Report & { comment_id: Id }>()),
  reportArticle: post('creator.php', 'report_article')(fieldsOf<Report>()),
  getAnnouncements: get('announcements.php', 'list')((page = 1, pageSize = 10) => ({ page, pageSize })),
  getNotice: get<Notice>('announcements.php', 'latest')(),
  createAnnouncement: post('announcements.php', 'create')(anyFields),
  updateAnnouncement: post('announcements.php', 'update')(anyFields),
  deleteAnnouncement: del('announcements.php', 'delete')(idAs('id')),
  uploadAnnouncementImage: post('announcements.php', 'upload', multipart)(anyFields),
  getLatestAnnouncement: get('home.php', 'get_latest_announcement')(() => ({ _t: Date.now() })),
  getInspiration: get<{ content?: string }>('home.php', 'get_inspiration')(),
  refreshInspiration: post<{ content?: string }>('home.php', 'refresh_inspiration')(),
  getBanners: getFeedPart<Banner[]>('banners.php', 'list'),
}
