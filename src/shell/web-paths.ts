/**
 * The page of the app for each path on the website. A link to such a path opens this page, which also receives the
 * query of the link. An empty value means that the app has no such page, so the link opens as a web page.
 */
export const WEB_PATH_ROUTES: Readonly<Record<string, string>> = {
  '/public-library/list': '/pages/public-library/public-library',
  '/novels': '/pages/novels/novels',
  '/novel-list': '/pages/novel-list/novel-list',
  '/novel/create': '/pages/novel-create/novel-create',
  '/review': '/pages/review/review',
  '/search': '/pages/search/search',
  '/templates': '/pages/templates/templates',
  '/template/create': '/pages/template-edit/template-edit',
  '/co-create/character/create': '/pages/co-create-character/co-create-character',
  '/co-create/worldview/create': '/pages/co-create-worldview/co-create-worldview',
  '/private-library': '/pages/private-library/private-library',
  '/sign-center': '/pages/sign-center/sign-center',
  '/comic-editor': '/pages/comic-editor/comic-editor',
  '/vip': '/pages/vip/vip',
  '/team': '/pages/invite/invite',
  '/profile': '/pages/profile/profile',
  '/profile-old': '/pages/profile/profile',
  '/points-mall': '/pages/points-mall/points-mall',
  '/creator-center': '/pages/creator-center/creator-center',
  '/message-center': '/pages/message-center/message-center',
  '/my-comments': '/pages/my-comments/my-comments',
  '/my-likes': '/pages/my-likes/my-likes',
  '/my-favorites': '/pages/my-favorites/my-favorites',
  '/sign-in': '/pages/sign-in/sign-in',
  '/edit-profile': '/pages/edit-profile/edit-profile',
  '/wallet': '/pages/wallet/wallet',
  '/wallet/chirp': '/pages/chirp-wallet-details/chirp-wallet-details',
  '/withdraw': '/pages/withdraw/withdraw',
  '/withdraw-records': '/pages/withdraw-records/withdraw-records',
  '/purchase-records': '/pages/purchase-records/purchase-records',
  '/word-logs': '/pages/word-package-details/word-package-details',
  '/ranklist': '',
  '/app-download': '',
}

/**
 * The page of the app for each path on the website that contains an id or a name. The first pattern that matches
 * counts. In a pattern, `:id` matches a number, and `*category` any text up to the next slash.
 *
 * The page receives the matched texts (such as `id=12`) and `fixedQuery` as its query. The query of the link itself
 * is dropped.
 */
export const WEB_PATTERN_ROUTES: readonly [
  pattern: string,
  page: string,
  fixedQuery?: Record<string, string>,
][] = [
  ['/article/:id', '/pages/article-detail/article-detail'],
  ['/articles/*category', '/pages/articles/articles'],
  ['/novel/:novelId/chapter/:chapterId', '/pages/chapter-read/chapter-read'],
  ['/chapter/:id', '/pages/chapter-read/chapter-read'],
  ['/novel/:id', '/pages/novel-detail/novel-detail'],
  ['/short-story/:id', '/pages/short-story/short-story'],
  ['/library/:id', '/pages/library-detail/library-detail'],
  ['/world/:id/characters', '/pages/world-characters/world-characters'],
  ['/world/:id/stories', '/pages/world-stories/world-stories'],
  ['/world/:id', '/pages/world-detail/world-detail'],
  ['/world-story-chapter/:id', '/pages/world-story-chapter/world-story-chapter'],
  ['/story/:id', '/pages/story-detail/story-detail'],
  ['/character/:id/stories', '/pages/character-stories/character-stories'],
  ['/character/:id', '/pages/character-detail/character-detail'],
  ['/comic-reader/:chapter_id', '/pages/comic-reader/comic-reader'],
  ['/moment/:id', '/pages/moment-detail/moment-detail'],
  ['/creator/:id', '/pages/creator-profile/creator-profile'],
  ['/user/:id/followers', '/pages/user-follows/user-follows', { type: 'followers' }],
  ['/user/:id/following', '/pages/user-follows/user-follows', { type: 'following' }],
  ['/user/:id', '/pages/user-profile/user-profile'],
  ['/chat/:id', '/pages/chat/chat'],
  ['/template/:id/edit', '/pages/template-edit/template-edit'],
]
