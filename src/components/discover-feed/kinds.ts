/** What a card stands for. Pictures of worlds, characters, stories and moments were drawn by AI. */
interface Kind {
  label: string
  /** Opens by the id of the content. */
  page?: string
  drawn?: boolean
  /** The heat of the others is not shown. */
  hot?: boolean
  /** Those who write articles and libraries have a page of their own kind. */
  byCreator?: boolean
}

const kinds: Record<string, Kind> = {
  world: { label: '世界大陆', page: 'world-detail', drawn: true, hot: true },
  character: { label: '角色OC', page: 'character-detail', drawn: true, hot: true },
  comic: { label: '漫画故事', page: 'story-detail', drawn: true, hot: true },
  moment: { label: '角色动态', page: 'moment-detail', drawn: true },
  article: { label: '文章分享', page: 'article-detail', byCreator: true },
  public_library: { label: '公有库', page: 'library-detail', byCreator: true },
  recommend_pin: { label: '置顶推荐' },
}

export const kindOf = (type: string): Kind => (Object.hasOwn(kinds, type) ? kinds[type] : { label: '' })
