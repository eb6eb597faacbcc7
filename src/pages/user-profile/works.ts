import { api } from '@/api'

export const tabs = { character: '角色 OC', world: '世界大陆', comic: '漫画故事', community: '创作圈' }
export type TabKey = keyof typeof tabs

/**
 * For each kind of work: the request that loads a user's works, the content of a card, and the page that a card
 * opens.
 */
export const workTypes = {
  character: {
    load: api.getUserCharacters,
    detailPath: '/pages/character-detail/character-detail',
    cardOf: (record: any) => ({
      cover: record.portrait_thumb_url || record.portrait_url,
      title: record.name,
      summary: record.biography,
      category: record.race_code,
    }),
  },
  world: {
    load: api.getUserWorlds,
    detailPath: '/pages/world-detail/world-detail',
    cardOf: (record: any) => ({
      cover: record.map_image_cover,
      title: record.name,
      summary: record.description,
      category: record.type_name,
    }),
  },
  comic: {
    load: api.getUserStories,
    detailPath: '/pages/story-detail/story-detail',
    cardOf: (record: any) => ({
      cover: record.cover_image,
      title: record.title,
      summary: record.description,
      category: record.primary_category,
    }),
  },
}
