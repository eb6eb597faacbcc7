import { api } from '@/api'
import type { ApiReply } from '@/api/records/reply'
import { isSuccess, parseList, readableReason } from '@/api/replies'
import { readListPage, type ParsedListPage } from '@/composables/list-page'
import { formatAddress } from '@/platform/address'
import { firstCharacters, htmlToText } from '@/shell/formatters'
import { publicName } from '@/shell/public-name'
import { shuffled } from '../shuffled'
import {
  joinFacts,
  isSet,
  nameOf,
  firstText,
  type SearchResultItem,
  type SourceKind,
  type SourceRecord,
} from './search-result-item'

export interface SourceRequest {
  /** The keyword. If it is empty, the source returns recommendations. */
  keyword: string
  page: number
  /** The `cursor` of the page before. Only some sources use it, the others need the page number. */
  cursor: string
  size: number
}

export interface SourcePage {
  items: SearchResultItem[]
  hasMore: boolean
  cursor: string
  /** The reason why the page could not be loaded, or an empty text. */
  error: string
}

interface Source {
  load: (request: SourceRequest) => Promise<ApiReply>
  itemOf: (record: SourceRecord) => Partial<SearchResultItem>
  /** The page of the app that shows a result of this source. */
  detailPage?: string
  /** Whether there are more pages. If this function is missing, a full page means that there are more. */
  hasMore?: (page: ParsedListPage<SourceRecord>) => boolean
  failureText?: string
}

const eras = { ancient: '古风', vintage: '近代', modern: '现代', future: '未来', fantasy: '幻想' }
const genderOf = (gender: unknown) => gender && ({ male: '男', female: '女' }[String(gender)] ?? '其他')
const libraryCategories = { bridge: '桥段', style: '风格', meme: '梗', vocabulary: '词汇' }

const coCreatedLoader = (type: SourceKind) => (request: SourceRequest) =>
  api.getCoCreateFeed({
    type,
    keyword: request.keyword,
    page: request.page,
    limit: request.size,
    sort: request.keyword ? 'hot' : 'random',
  })

const readHasMore = ({ hasMore }: ParsedListPage<SourceRecord>) => hasMore === true

/**
 * Rejects if the reply is a refusal or contains no list. Without this check, the page would say that nothing was
 * found.
 */
const requireCommunityList = async (request: Promise<ApiReply>) => {
  const reply = await request
  if (!isSuccess(reply) || !parseList(reply.data?.items)) throw new Error()
  return reply
}

export const sources: Record<SourceKind, Source> = {
  character: {
    load: coCreatedLoader('character'),
    hasMore: readHasMore,
    detailPage: 'pages/character-detail/character-detail',
    itemOf: (record) => ({
      _cover: firstText(record.portrait_url, record.portrait_thumb_url),
      _title: firstText(record.title, record.name),
      _desc: firstText(record.biography, record.summary),
      _extra: joinFacts(
        nameOf(eras, record.era),
        genderOf(record.gender),
        isSet(record.age) && `${record.age}岁`,
      ),
    }),
  },
  world: {
    load: coCreatedLoader('world'),
    hasMore: readHasMore,
    detailPage: 'pages/world-detail/world-detail',
    itemOf: (record) => ({
      _cover: firstText(record.map_image_cover),
      _title: firstText(record.title, record.name),
      _desc: firstText(record.description, record.summary),
      _extra: `热度 ${record.heat_score || 0}`,
    }),
  },
  comic: {
    load: coCreatedLoader('comic'),
    hasMore: readHasMore,
    detailPage: 'pages/story-detail/story-detail',
    itemOf: (record) => ({
      _cover: firstText(record.cover_image, record.cover),
      _title: firstText(record.title, record.name),
      _desc: firstText(record.description, record.summary),
      _extra: joinFacts(record.world_name, `热度 ${record.heat || 0}`),
    }),
  },
  article: {
    load: ({ keyword, page, size }) =>
      keyword
        ? api.searchArticles(keyword, page, size)
        : api.getArticles({ page, pageSize: size, status: 'published' }),
    detailPage: 'pages/article-detail/article-detail',
    itemOf: (record) => ({
      _cover: firstText(record.cover_image),
      _title: firstText(record.title),
      _desc: firstCharacters(htmlToText(record.content), 80),
      _extra: joinFacts(record.category || '文章', `赞 ${record.like_count || 0}`),
    }),
  },
  library: {
    load: ({ keyword, page, size }) =>
      api.getPublicLibraries({ keyword, page, page_size: size, sort: 'random' }),
    detailPage: 'pages/library-detail/library-detail',
    itemOf: ({ name, description, category, use_count }) => ({
      _title: firstText(name),
      _desc: firstText(description),
      _extra: joinFacts(nameOf(libraryCategories, category) || '公有库', `使用 ${use_count || 0}`),
      category,
      use_count,
    }),
  },
  user: {
    load: ({ keyword, page, size }) => api.searchUsers({ keyword, page, limit: size, has_avatar: 1 }),
    detailPage: 'pages/user-profile/user-profile',
    itemOf: (record) => ({
      _cover: firstText(record.avatar),
      _title: firstText(record.nickname, record.username),
      _desc: firstText(record.bio),
      _extra: `粉丝 ${record.followers_count || 0}`,
    }),
  },
  circle: {
    load: ({ keyword, cursor }) => requireCommunityList(api.writingFeed('circle', keyword, cursor)),
    hasMore: ({ nextCursor }) => nextCursor !== '',
    failureText: '创作圈暂时无法加载',
    itemOf: (post) => ({
      ...post,
      // A topic and its answers have the same id, so the id of the answer is added.
      _id: ['circle', post.id, Number(post.answer_id) || []].flat().join('_'),
      _title: firstText(post.title),
      _desc: firstText(post.excerpt),
      _extra: joinFacts(publicName(post.author, ''), isSet(post.reply_count) && `${post.reply_count} 条回复`),
      _writingPage: {
        kind: post.kind,
        post: Number(post.id),
        answer: Number(post.answer_id) || undefined,
      },
    }),
  },
  calls: {
    load: ({ keyword, page, size }) => requireCommunityList(api.searchWritingCalls(keyword, page, size)),
    hasMore: readHasMore,
    failureText: '征稿暂时无法加载',
    itemOf: ({ id, title, summary, platform, sponsor, category, deadline, archived }) => ({
      _title: firstText(title),
      _desc: firstText(summary),
      _extra: joinFacts(platform, sponsor, category, deadline && `${String(deadline).slice(0, 10)} 截稿`),
      _writingPage: { kind: 'calls', call: Number(id) },
      archived: isSet(archived),
    }),
  },
}

/**
 * Loads one page of results from a source. Never rejects: if the request fails, the result contains the reason in
 * `error`.
 */
export async function loadSourcePage(kind: SourceKind, request: SourceRequest): Promise<SourcePage> {
  const { load, itemOf, detailPage, hasMore, failureText } = sources[kind]
  try {
    const listPage = readListPage<SourceRecord>(await load(request))
    const items = listPage.rows
      .filter((record) => record?.id)
      .map((record): SearchResultItem => ({
        _type: kind,
        _id: `${kind}_${record.id}`,
        _cover: '',
        _title: '',
        _desc: '',
        _extra: '',
        _route: detailPage && formatAddress(detailPage, { id: record.id }),
        ...itemOf(record),
      }))
    return {
      // The service always sends recommended articles in the same order, unlike other recommendations. So shuffle
      // them.
      items: kind === 'article' && !request.keyword ? shuffled(items) : items,
      hasMore: hasMore ? hasMore(listPage) : listPage.rows.length >= request.size,
      cursor: listPage.nextCursor,
      error: '',
    }
  } catch (failure) {
    const error = failureText ?? (readableReason(failure) || '加载失败')
    return { items: [], hasMore: false, cursor: '', error }
  }
}
