import { api } from '@/api'
import { LIVE_SERVICE_ORIGIN } from '@/api/origin'
import type { CreationTabKey } from '@/api/records/creation-center'
import type { ApiReply, Id, PageSizeQuery } from '@/api/records/reply'
import { servicePictureUrl } from '@/shell/asset-url'

/** A character, a world, a story, a visited page or a chat, depending on the tab. */
export type HubItem = Record<string, any>

export interface HubCardContent {
  image: string
  name: string
  badge: string
  /** The type of the item. Only needed in the history, which mixes characters, worlds and stories. */
  typeLabel?: string
  isFavorite: boolean
  isDrawnByAi?: boolean
}

interface HubList {
  load: (page: PageSizeQuery) => Promise<ApiReply>
  icon: string
  emptyText: string
  cardOf?: (item: HubItem) => Partial<HubCardContent>
}

const sharingBadge = (isShared: boolean) => (isShared ? '共创' : '私密')
const isSet = (value: unknown) => Boolean(value) && value !== '0'

export const hubLists: Record<CreationTabKey, HubList> = {
  character: {
    load: api.getCreationCharacters,
    icon: '🎭',
    emptyText: '暂无角色，点击右上角 + 创建角色',
    cardOf: (item) => ({
      image: item.portrait_thumb_url || item.portrait_url,
      badge: sharingBadge(item.publish_type === 'co_create'),
      name: item.name || '未命名角色',
      isDrawnByAi: true,
    }),
  },
  world: {
    load: api.getCreationWorlds,
    icon: '🗺️',
    emptyText: '暂无世界，点击右上角 + 创建世界',
    cardOf: (item) => ({
      image: item.map_image_cover,
      badge: sharingBadge(item.visibility === 'public'),
      name: item.name || '未命名世界',
    }),
  },
  story: {
    load: api.getCreationStories,
    icon: '📖',
    emptyText: '暂无故事，去世界里创建故事吧',
    cardOf: (item) => ({
      image: item.cover_image,
      badge: isSet(item.has_published_comic) ? '发布' : '私密',
      name: item.title || '未命名故事',
    }),
  },
  history: {
    load: api.getCreationHistory,
    icon: '🕰️',
    emptyText: '暂无历史记录，去浏览角色/世界/故事吧',
    cardOf: (item) => ({
      image: item.cover,
      badge: item.tag,
      name: item.title || '未命名',
      typeLabel: item.type_label,
    }),
  },
  chat: { load: api.getCreationChats, icon: '💬', emptyText: '暂无聊过记录' },
}

export const isFavorite = ({ is_favorite }: HubItem) => [1, '1', true].includes(is_favorite)

export function hubCard(tab: CreationTabKey, item: HubItem): HubCardContent {
  const { image, badge, name = '', ...rest } = hubLists[tab].cardOf?.(item) ?? {}
  return {
    image: servicePictureUrl(image, LIVE_SERVICE_ORIGIN),
    badge: badge || '',
    name,
    isFavorite: isFavorite(item),
    ...rest,
  }
}

/**
 * Returns the key of a character, world, story, visited page or chat. A list shows only one card for each key, so the
 * history shows a page once, even if the user has visited it often. Each chat has its own key, even if two chats are
 * with the same character.
 */
export function hubItemKey({ session_id, target_type, target_id, id }: HubItem): string {
  if (isSet(session_id)) return String(session_id)
  const target = isSet(target_id) ? target_id : (id ?? '')
  return target_type && target !== '' ? `${target_type}-${target}` : String(target)
}

const detailPages: Record<string, string | undefined> = {
  character: '/pages/character-detail/character-detail',
  world: '/pages/world-detail/world-detail',
  story: '/pages/story-detail/story-detail',
}

/** Returns the page that a card opens. Undefined if the history contains a type that this app does not know. */
export function pageOf(tab: CreationTabKey, item: HubItem): { path: string; id: Id } | undefined {
  const isVisit = tab === 'history'
  const path = detailPages[isVisit ? item.target_type : tab]
  return path === undefined ? undefined : { path, id: (isVisit && item.target_id) || item.id }
}
