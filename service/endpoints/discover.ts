import { freshPageOf, ok, open, type Endpoint, type OpenCall } from '../call.ts'
import { found, rowsOf } from '../rows.ts'
import { lineAbout } from '../seed/ideas.ts'

const paragraphsOf = (html: string) => html.split(/<[^>]*>/).filter((text) => text.length > 20)

/** Articles, and what users share of their own, each as the home feed shows it. */
const sources = {
  article: ({ store }: OpenCall) =>
    rowsOf(store.articles).map((row) => ({
      id: row.id,
      title: row.title,
      excerpt: paragraphsOf(row.content)[row.id % 4],
      author: row.creator_name,
      author_avatar: row.creator_avatar,
      creator_profile_id: row.creator_id,
      tags: row.category.split('#'),
      reply_count: row.comment_count,
      like_count: row.like_count,
      image_url: row.cover_image,
    })),
  character: ({ store }: OpenCall) =>
    rowsOf(store.ocCharacters)
      .filter(({ publish_type }) => publish_type === 'co_create')
      .map(({ id, name, portrait_url }) => ({
        id,
        title: name,
        excerpt: lineAbout('character', id),
        spotlight_url: portrait_url,
      })),
  world: ({ store }: OpenCall) =>
    rowsOf(store.worlds)
      .filter(({ visibility }) => visibility === 'public')
      .map(({ id, name, user_id, map_image_cover }) => ({
        id,
        title: name,
        label: '世界大陆',
        excerpt: lineAbout('world', id),
        author: store.users[user_id].username,
        author_id: user_id,
        image_url: map_image_cover,
      })),
  story: ({ store }: OpenCall) =>
    rowsOf(store.worldStories).map(({ id, title, user_id, cover_image }) => ({
      id,
      title,
      label: '世界故事',
      excerpt: lineAbout('story', id),
      author: store.users[user_id].username,
      author_id: user_id,
      image_url: cover_image,
    })),
}

export const discover: Endpoint = {
  get_writing_sources: open((call) => {
    const { query } = call
    const pages = Object.entries(sources).map(([kind, read]) => {
      const isArticle = kind === 'article'
      const before = isArticle ? query.article_before : query[`oc_${kind}_before`]
      const seen = isArticle ? query.refresh_seen : query.oc_seen?.replaceAll(`${kind}:`, '')
      const rows =
        before === 'end' ? [] : found<any>(read(call), query.keyword, (row) => [row.title, row.excerpt])
      const { items, ...page } = freshPageOf(rows, { before, seen }, ({ id }) => id, isArticle ? 10 : 2)
      const refresh = isArticle && { refresh_applied: query.refresh_seen !== undefined }
      return [kind, { ready: true, items: items.map((item) => ({ kind, ...item })), ...page, ...refresh }]
    })
    return ok(Object.fromEntries(pages))
  }),
}
