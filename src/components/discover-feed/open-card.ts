import { api } from '@/api'
import type { DiscoverFeedItem } from '@/api/records/discover-feed'
import { showGlobalToast } from '@/platform/dialogs'
import { navigateTo } from '@/platform/pages'
import { openLink, resolveAppRoute } from '@/shell/link-router'
import { hasLoginToken } from '@/shell/login-gates'
import { cardTypeOf } from './card-types'

const pathOf = (page: string) => `/pages/${page}/${page}`
const openPage = (page: string, id: unknown) =>
  navigateTo(pathOf(page), { id: String(id) }).catch(() => showGlobalToast('页面打开失败，请稍后重试'))

/**
 * If the card is a moment (a post by a character), returns the character's id: a tap on the card opens the
 * character's page. Returns 0 for other cards, and if the character is unknown.
 */
const momentCharacterId = ({ content_type, character_id, character }: DiscoverFeedItem) =>
  content_type === 'moment' ? Number.parseInt(String(character_id || character?.id), 10) || 0 : 0

export function openCard(item: DiscoverFeedItem) {
  const { content_type, content_id } = item
  if (hasLoginToken())
    api.recordRecommendInteraction({ content_type, content_id, action: 'click' }).catch(() => {})
  if (content_type === 'recommend_pin') return openPin(item)
  const characterId = momentCharacterId(item)
  const { page } = cardTypeOf(content_type)
  if (characterId) void openPage('character-detail', characterId)
  else if (page) void openPage(page, content_id)
  else showGlobalToast('该内容暂不支持打开')
}

function openPin({ link_url, target_type }: DiscoverFeedItem) {
  const link = link_url?.trim()
  if (!link) return showGlobalToast('该内容暂未配置跳转地址')
  if (resolveAppRoute(link)) return void openLink(link)
  const articleId = target_type === 'article' && /\d+/.exec(link)?.[0]
  if (articleId) navigateTo(pathOf('article-detail'), { id: articleId }).catch(() => {})
  else if (/^https?:\/\//i.test(link)) navigateTo(pathOf('webview'), { url: link }).catch(() => {})
  else navigateTo(link).catch(() => {})
}

export function openAuthor(item: DiscoverFeedItem) {
  const characterId = momentCharacterId(item)
  if (characterId) return void openPage('character-detail', characterId)
  const id = item.author?.id
  const page = cardTypeOf(item.content_type).hasCreatorProfile ? 'creator-profile' : 'user-profile'
  if (id) navigateTo(pathOf(page), { id }).catch(() => {})
}
