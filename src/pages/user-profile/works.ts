import { api } from '@/api'

export const tabs = { character: '角色 OC', world: '世界大陆', comic: '漫画故事', community: '创作圈' }
export type Tab = keyof typeof tabs

/** Where the works of each kind come from, how a card shows one, and the page that it opens. */
export const works = {
  character: {
    ask: api.getUserCharacters,
    page: '/pages/character-detail/character-detail',
    cardOf: (record: any) => ({
      cover: record.portrait_thumb_url || record.portrait_url,
      title: record.name,
      summary: record.biography,
      category: record.race_code,
    }),
  },
  world: {
    ask: api.getUserWorlds,
    page: '/pages/world-detail/world-detail',
    cardOf: (record: any) => ({
      cover: record.map_image_cover,
      title: record.name,
      summary: record.description,
      category: record.type_name,
    }),
  },
  comic: {
    ask: api.getUserStories,
    page: '/pages/story-detail/story-detail',
    cardOf: (record: any) => ({
      cover: record.cover_image,
      title: record.title,
      summary: record.description,
      category: record.primary_category,
    }),
  },
}
