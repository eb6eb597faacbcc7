import { resolveAssetUrl } from '@/shell/asset-url'
import type { HomeRow } from '@/view-modules/feed/rows'

const kindLabels: Record<string, string> = {
  article: '创作技巧',
  tip: '写作技巧',
  platform: '平台功能更新',
  call: '征稿机会',
  manuscript: '全民编辑',
  help: '求助问答',
  discussion: '作者讨论',
}
const kindLabel = (kind = '') => kindLabels[kind] ?? '创作分享'

export function rowKindLabel({ kind, category, label, feature_kind }: HomeRow) {
  if (kind === 'help' || kind === 'manuscript') return kindLabel(kind)
  return category || label || kindLabel(feature_kind || kind)
}

const bundledImage = (name: string) => `/static/writing-v2/${name}`

export function rowThumbnail({ image_url, image, feature_kind }: HomeRow) {
  if (image_url) return resolveAssetUrl(image_url)
  if (image) return bundledImage(image)
  return feature_kind === 'tip' ? bundledImage('desk.jpg') : ''
}

export const circleCover = ({ layout, image_url }: HomeRow) =>
  resolveAssetUrl((typeof layout === 'object' && layout?.images?.[0]) || image_url)
