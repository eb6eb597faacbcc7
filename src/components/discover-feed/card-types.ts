/** How the discover feed shows one type of content. */
interface CardType {
  label: string
  /** The page that opens the content. It receives the `content_id`. */
  page?: string
  isDrawnByAi?: boolean
  showsHeat?: boolean
  /** A tap on the author opens `creator-profile` instead of `user-profile`. */
  hasCreatorProfile?: boolean
}

const cardTypes: Record<string, CardType> = {
  world: { label: '世界大陆', page: 'world-detail', isDrawnByAi: true, showsHeat: true },
  character: { label: '角色OC', page: 'character-detail', isDrawnByAi: true, showsHeat: true },
  comic: { label: '漫画故事', page: 'story-detail', isDrawnByAi: true, showsHeat: true },
  moment: { label: '角色动态', page: 'moment-detail', isDrawnByAi: true },
  article: { label: '文章分享', page: 'article-detail', hasCreatorProfile: true },
  public_library: { label: '公有库', page: 'library-detail', hasCreatorProfile: true },
  recommend_pin: { label: '置顶推荐' },
}

export const cardTypeOf = (type: string): CardType =>
  Object.hasOwn(cardTypes, type) ? cardTypes[type] : { label: '' }
