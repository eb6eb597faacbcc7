import type { Banner } from '@/api/records/article'
import type { WritingSource } from '@/api/records/writing-community'
import { listOrEmpty } from '@/api/replies'
import type { FeedApi } from '@/components/feed/lists/feed-api'
import type { QueryValues } from '@/platform/address'
import type { WritingPost } from '../records'
import { apiRequest, writingV2Request } from '../request'
import { website } from './website'

const asReply = <T>(data: T) => ({ code: 200, data })

export const writingHomeRequest = (
  page: number,
  keyword: string,
  articleBefore?: string,
  refresh: QueryValues = {},
): Promise<Record<string, WritingSource>> =>
  apiRequest('discover', 'get_writing_sources', {
    page,
    keyword,
    article_before: articleBefore || null,
    ...refresh,
  })

const loaderFor = (action: string) => async () => asReply(await writingV2Request(action))

const loadPosts = async (action: string, before: string, fields: QueryValues) =>
  writingV2Request<{ items: WritingPost[] }>(action, {
    kind: 'circle',
    ranked: 1,
    before: before || null,
    ...fields,
  })

/**
 * Turns a post into a feed row that opens the post itself: a row with an `answer_id` would open that answer. If the
 * post has pictures, the row shows the first one or two of them.
 */
function toPostRow(post: WritingPost) {
  const { title, template, images, image_count } = post.layout ?? {}
  const isUnanswered = post.kind === 'help' && !Number(post.answer_count ?? post.reply_count)
  return {
    ...post,
    answer_id: 0,
    title: title || post.title,
    ...(images?.length && {
      pictures: images.slice(0, template === 'gallery' ? 2 : 1),
      picture_count: image_count,
    }),
    ...(isUnanswered && { isUnanswered, reply_count: 0 }),
  }
}

/**
 * Returns whether a banner links to a web address or a path of the website. Other links, such as `javascript:`, are
 * removed.
 */
const isWebAddress = (address = '') => /^(https?:\/\/|\/(?!\/))/i.test(address)

export const frontRequests: FeedApi = {
  articlesAndWorks: async (page, before, fields) =>
    asReply(await writingHomeRequest(page, '', before, fields)),
  async topics(before, fields) {
    const page = await loadPosts('list', before, fields)
    return asReply({ ...page, items: listOrEmpty<WritingPost>(page.items).map(toPostRow) })
  },
  circle: async (before, fields) => asReply(await loadPosts('circle_feed', before, fields)),
  homePins: async () => asReply(listOrEmpty<WritingPost>(await writingV2Request('home_pins')).map(toPostRow)),
  circlePins: async () =>
    asReply(
      listOrEmpty<WritingPost>(await writingV2Request('circle_pins')).map((pin) => ({
        ...pin,
        answer_id: 0,
      })),
    ),
  tipsAndCalls: loaderFor('features'),
  async banners() {
    const reply = await website.getBanners()
    const banners = listOrEmpty<Banner & { article_title?: string }>(reply.data).map((banner) => ({
      ...banner,
      title: banner.title || banner.article_title || '活动横幅',
      external_url: isWebAddress(banner.external_url) ? banner.external_url : '',
    }))
    return { ...reply, data: banners }
  },
  keepsPinOrder: true,
}
