import { address, by, del, get, multipart, pagesBy, post, quiet, record, seeded } from '../call-builders'
import type { OwnComment, OwnFavorite, OwnLike } from '../records/activity'
import type { Notice } from '../records/article'
import type { Id, ListPage } from '../records/reply'
import { serviceClient } from '../service-client'

export const articleCalls = {
  getArticles: get('articles.php', 'list')(record),
  getArticleDetail: get('articles.php', 'detail')(by('id')),
  getArticle: get('articles.php', 'detail')(by('id')),
  getHotArticles: get('articles.php', 'get_hot')((limit = 5) => ({ limit })),
  searchArticles: (keyword: string, page = 1, pageSize = 10) =>
    serviceClient.get(address('articles.php', 'search', { keyword, page, pageSize })),
  checkLike: get('articles.php', 'check_like')(by('article_id')),
  likeArticle: post('articles.php', 'like')(by('article_id')),
  checkFavorite: get('articles.php', 'check_favorite')(by('article_id')),
  favoriteArticle: post('articles.php', 'favorite')(by('article_id')),
  shareArticle: (article_id: Id, share_type = 'copy') =>
    post('articles.php', 'share')(record)({ article_id, share_type }),
  createArticle: post('articles.php', 'create')(record),
  updateArticle: post('articles.php', 'update')(record),
  deleteArticle: del('articles.php', 'delete')(by('id')),
  uploadArticleImage: post('articles.php', 'upload', multipart)((file: Blob) => ({ file })),
  getComments: get('creator.php', 'get_comments')(pagesBy('article_id', 20)),
  getCommentReplies: get('creator.php', 'get_comment_replies')(pagesBy('comment_id', 20)),
  getMyComments: get<ListPage<OwnComment>>('creator.php', 'get_my_comments')(record),
  getMyLikes: get<ListPage<OwnLike>>('creator.php', 'get_my_likes')(record),
  getMyFavorites: get<ListPage<OwnFavorite>>('creator.php', 'get_my_favorites')(record),
  // The page itself covers everything while these are reviewed.
  addComment: post('creator.php', 'add_comment', quiet)(record),
  submitReply: post('creator.php', 'submit_reply', quiet)(record),
  likeComment: post('creator.php', 'like_comment')(by('comment_id')),
  deleteMyComment: (comment_id: Id, article_id: Id) =>
    post('creator.php', 'delete_my_comment')(record)({ comment_id, article_id }),
  reportComment: post('creator.php', 'report_comment')(record),
  reportArticle: post('creator.php', 'report_article')(record),
  getAnnouncements: get('announcements.php', 'list')((page = 1, pageSize = 10) => ({ page, pageSize })),
  getNotice: get<Notice>('announcements.php', 'latest')(),
  createAnnouncement: post('announcements.php', 'create')(record),
  updateAnnouncement: post('announcements.php', 'update')(record),
  deleteAnnouncement: del('announcements.php', 'delete')(by('id')),
  uploadAnnouncementImage: post('announcements.php', 'upload', multipart)(record),
  getLatestAnnouncement: get('home.php', 'get_latest_announcement')(() => ({ _t: Date.now() })),
  getInspiration: get('home.php', 'get_inspiration')(),
  refreshInspiration: post('home.php', 'refresh_inspiration')(),
  getBanners: seeded('banners.php', 'list'),
}
