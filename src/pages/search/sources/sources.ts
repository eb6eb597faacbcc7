import { api } from '@/api'
import type { ApiReply } from '@/api/records/reply'
import { isSuccess, parseList, readableReason } from '@/api/replies'
import { readListPage, type ListPage } from '@/composables/list-page'
import { formatAddress } from '@/platform/address'
import { firstCharacters, htmlToText } from '@/shell/formatters'
import { publicName } from '@/shell/public-name'
import { shuffled } from '../shuffled'
import {
  facts,
  isSet,
  nameOf,
  textOf,
  type SearchResultItem,
  type SourceKind,
  type SourceRecord,
} from './search-result-item'

export interface SourceRequest {
  /** Empty: what the source recommends. */
  text: string
  /** From 1. */
  page: number
  /** Where the last page ended, for a source that pages by it. */
  cursor: string
  size: number
}

export interface SourceAnswer {
  items: SearchResultItem[]
  hasMore: boolean
  cursor: string
  /** Why the source could not be read. */
  error: string
}

interface Source {
  ask: (request: SourceRequest) => Promise<ApiReply>
  itemOf: (record: SourceRecord) => Partial<SearchResultItem>
  /** The page that shows a record. */
  page?: string
  /** Where the reply does not say it, more follows a full page. */
  hasMore?: (page: ListPage<SourceRecord>) => boolean
  whenFailed?: string
}

const eras = { ancient: '古风', vintage: '近代', modern: '现代', future: '未来', fantasy: '幻想' }
const genderOf = (gender: unknown) => gender && ({ male: '男', female: '女' }[String(gender)] ?? '其他')
const libraryCategories = { bridge: '桥段', style: '风格', meme: '梗', vocabulary: '词汇' }

const coCreated = (type: SourceKind) => (request: SourceRequest) =>
  api.getCoCreateFeed({
    type,
    keyword: request.text,
    page: request.page,
    limit: request.size,
    sort: request.text ? 'hot' : 'random',
  })

const saysMore = ({ hasMore }: ListPage<SourceRecord>) => hasMore === true

/** Nothing but a list that the service agreed to counts as an answer of the writing community. */
const fromCommunity = async (request: Promise<ApiReply>) => {
  const reply = await request
  if (!isSuccess(reply) || !parseList(reply.data?.items)) throw new Error()
  return reply
}

export const sources: Record<SourceKind, Source> = {
  character: {
    ask: coCreated('character'),
    hasMore: saysMore,
    page: 'pages/character-detail/character-detail',
    itemOf: (record) => ({
      _cover: textOf(record.portrait_url, record.portrait_thumb_url),
      _title: textOf(record.title, record.name),
      _desc: textOf(record.biography, record.summary),
      _extra: facts(
        nameOf(eras, record.era),
        genderOf(record.gender),
        isSet(record.age) && `${record.age}岁`,
      ),
    }),
  },
  world: {
    ask: coCreated('world'),
    hasMore: saysMore,
    page: 'pages/world-detail/world-detail',
    itemOf: (record) => ({
      _cover: textOf(record.map_image_cover),
      _title: textOf(record.title, record.name),
      _desc: textOf(record.description, record.summary),
      _extra: `热度 ${record.heat_score || 0}`,
    }),
  },
  comic: {
    ask: coCreated('comic'),
    hasMore: saysMore,
    page: 'pages/story-detail/story-detail',
    itemOf: (record) => ({
      _cover: textOf(record.cover_image, record.cover),
      _title: textOf(record.title, record.name),
      _desc: textOf(record.description, record.summary),
      _extra: facts(record.world_name, `热度 ${record.heat || 0}`),
    }),
  },
  article: {
    ask: ({ text, page, size }) =>
      text
        ? api.searchArticles(text, page, size)
        : api.getArticles({ page, pageSize: size, status: 'published' }),
    page: 'pages/article-detail/article-detail',
    itemOf: (record) => ({
      _cover: textOf(record.cover_image),
      _title: textOf(record.title),
      _desc: firstCharacters(htmlToText(record.content), 80),
      _extra: facts(record.category || '文章', `赞 ${record.like_count || 0}`),
    }),
  },
  library: {
    ask: ({ text, page, size }) =>
      api.getPublicLibraries({ keyword: text, page, page_size: size, sort: 'random' }),
    page: 'pages/library-detail/library-detail',
    itemOf: ({ name, description, category, use_count }) => ({
      _title: textOf(name),
      _desc: textOf(description),
      _extra: facts(nameOf(libraryCategories, category) || '公有库', `使用 ${use_count || 0}`),
      category,
      use_count,
    }),
  },
  user: {
    ask: ({ text, page, size }) => api.searchUsers({ keyword: text, page, limit: size, has_avatar: 1 }),
    page: 'pages/user-profile/user-profile',
    itemOf: (record) => ({
      _cover: textOf(record.avatar),
      _title: textOf(record.nickname, record.username),
      _desc: textOf(record.bio),
      _extra: `粉丝 ${record.followers_count || 0}`,
    }),
  },
  circle: {
    ask: ({ text, cursor }) => fromCommunity(api.writingFeed('circle', text, cursor)),
    hasMore: ({ nextCursor }) => nextCursor !== '',
    whenFailed: '创作圈暂时无法加载',
    itemOf: (post) => ({
      ...post,
      // A topic and its answers have one id.
      _id: ['circle', post.id, Number(post.answer_id) || []].flat().join('_'),
      _title: textOf(post.title),
      _desc: textOf(post.excerpt),
      _extra: facts(publicName(post.author, ''), isSet(post.reply_count) && `${post.reply_count} 条回复`),
      _writingPage: {
        kind: post.kind,
        post: Number(post.id),
        answer: Number(post.answer_id) || undefined,
      },
    }),
  },
  calls: {
    ask: ({ text, page, size }) => fromCommunity(api.searchWritingCalls(text, page, size)),
    hasMore: saysMore,
    whenFailed: '征稿暂时无法加载',
    itemOf: ({ id, title, summary, platform, sponsor, category, deadline, archived }) => ({
      _title: textOf(title),
      _desc: textOf(summary),
      _extra: facts(platform, sponsor, category, deadline && `${String(deadline).slice(0, 10)} 截稿`),
      _writingPage: { kind: 'calls', call: Number(id) },
      archived: isSet(archived),
    }),
  },
}

/** Always answers: also with why there is nothing. */
export async function readSource(kind: SourceKind, request: SourceRequest): Promise<SourceAnswer> {
  const { ask, itemOf, page, hasMore, whenFailed } = sources[kind]
  try {
    const read = readListPage<SourceRecord>(await ask(request))
    const items = read.rows
      .filter((record) => record?.id)
      .map((record): SearchResultItem => ({
        _type: kind,
        _id: `${kind}_${record.id}`,
        _cover: '',
        _title: '',
        _desc: '',
        _extra: '',
        _route: page && formatAddress(page, { id: record.id }),
        ...itemOf(record),
      }))
    return {
      // The only list that comes in the same order each time.
      items: kind === 'article' && !request.text ? shuffled(items) : items,
      hasMore: hasMore ? hasMore(read) : read.rows.length >= request.size,
      cursor: read.nextCursor,
      error: '',
    }
  } catch (failure) {
    const error = whenFailed ?? (readableReason(failure) || '加载失败')
    return { items: [], hasMore: false, cursor: '', error }
  }
}
