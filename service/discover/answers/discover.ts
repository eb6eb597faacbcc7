/*
 * Answers the discover pages, all without a login. For the writing feed, each reader in `sources`
 * turns store rows into cards with common fields, and every kind is then searched and paged on its
 * own, with its own cursor and seen ids. The co-create feed instead leaves filters and order to
 * `coCreated` and only cuts the page. Rankings and daily recommendations work on the public
 * libraries.
 */
import { freshPageOf, ok, withoutLogin, pageOf, type Endpoint, type OpenCall } from '../../core/call.ts'
import { searchRows, rowsOf, shuffled } from '../../core/rows.ts'
import { orderedLibraries } from '../../libraries/libraries.ts'
import { coCreated, sharedCharacters, sharedStories, sharedWorlds } from '../co-created.ts'
import { characterTraits, storyCategories } from '../traits.ts'

/**
 * Splits at the HTML tags and drops pieces of up to 20 characters, such as headings and blank text
 * between tags.
 */
const paragraphsOf = (html: string) => html.split(/<[^>]*>/).filter((text) => text.length > 20)

/** The content of the home feed: articles, and the characters, worlds and stories that users share. */
const sources = {
  // The id picks one of the first four long paragraphs, so the choice stays the same between
  // requests: article 6 shows the third. An article with fewer long paragraphs than that has no
  // excerpt.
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
    sharedCharacters(store).map(({ id, name, biography, portrait_url }) => ({
      id,
      title: name,
      excerpt: biography,
      spotlight_url: portrait_url,
    })),
  // The owner must exist in `store.users`, as reading the name of a missing user would throw. The
  // same holds for stories.
  world: ({ store }: OpenCall) =>
    sharedWorlds(store).map(({ id, name, description, user_id, map_image_cover }) => ({
      id,
      title: name,
      label: '世界大陆',
      excerpt: description,
      author: store.users[user_id].username,
      author_id: user_id,
      image_url: map_image_cover,
    })),
  story: ({ store }: OpenCall) =>
    sharedStories(store).map(({ id, title, description, user_id, cover_image }) => ({
      id,
      title,
      label: '世界故事',
      excerpt: description,
      author: store.users[user_id].username,
      author_id: user_id,
      image_url: cover_image,
    })),
}

const librariesPerBatch = 6

export const discover: Endpoint = {
  get_banners: withoutLogin(({ store }) => ok({ banners: store.libraryBanners })),

  get_rankings: withoutLogin(({ store, query }) => {
    const ranked = orderedLibraries(store, query.type || 'hot')
    // A limit that is missing, 0 or not a number becomes 10.
    return ok({ list: ranked.slice(0, Number(query.limit) || 10) })
  }),

  get_daily_recommendations: withoutLogin(({ store, query }) => {
    const libraries = rowsOf(store.publicLibraries)
    // Wraps around after the last batch, so the app can keep counting up. With 14 libraries there
    // are 3 batches, and batch 4 shows batch 1 again, the libraries at indexes 6 to 11. The answer
    // contains the wrapped number.
    const batch = (Number(query.batch) || 0) % Math.ceil(libraries.length / librariesPerBatch)
    return ok({
      libraries: libraries.slice(batch * librariesPerBatch, (batch + 1) * librariesPerBatch),
      batch,
    })
  }),

  get_writing_sources: withoutLogin((call) => {
    const { query } = call
    const pages = Object.entries(sources).map(([kind, read]) => {
      const isArticle = kind === 'article'
      const before = isArticle ? query.article_before : query[`oc_${kind}_before`]
      // `oc_seen` is shared by characters, worlds and stories, so its ids carry their kind. For
      // characters, `character:12` becomes `12`, while entries of other kinds keep their prefix.
      const seen = isArticle ? query.refresh_seen : query.oc_seen?.replaceAll(`${kind}:`, '')
      // The cursor `end` gives an empty list for this kind, without reading the store, while the
      // other kinds go on.
      const rows =
        before === 'end' ? [] : searchRows<any>(read(call), query.keyword, (row) => [row.title, row.excerpt])
      const { items, ...page } = freshPageOf(rows, { before, seen }, ({ id }) => id, isArticle ? 10 : 2)
      // For other kinds this is `false`, and spreading `false` adds no field. An empty
      // `refresh_seen` still counts as a refresh, because only a missing one is `undefined`.
      const refresh = isArticle && { refresh_applied: query.refresh_seen !== undefined }
      return [kind, { ready: true, items: items.map((item) => ({ kind, ...item })), ...page, ...refresh }]
    })
    return ok(Object.fromEntries(pages))
  }),

  get_home_data: withoutLogin(({ store }) => ok({ banners: store.discoverBanners })),

  get_filter_options: withoutLogin(({ query }) => {
    const groups = Object.entries(query.type === 'comic' ? storyCategories : characterTraits).map(
      ([key, options]) => ({ key, options }),
    )
    return ok(query.type === 'comic' ? { categories: groups } : { groups })
  }),

  get_co_create_feed: withoutLogin(({ store, query }) => {
    const rows = coCreated(store, query)
    // `random` is no key of the sort values, so `coCreated` falls back to the order by heat.
    // Shuffling happens before paging, so a page can draw from all matching rows.
    return ok(pageOf(query.sort === 'random' ? shuffled(rows) : rows, query))
  }),
}
