import { parseList } from '@/api/replies'
import { writingIsPostImagePath } from './post-pictures'
import { session } from './session'

const pictureFields = [
  'images',
  'image',
  'image_url',
  'avatar',
  'author_avatar',
  'creator_avatar',
  'cover_image',
]

/** The app has these pictures itself. */
const ownPictures = /^\/images(\/writing-v2\/(?:[\w-]+\.(?:jpg|png|webp)|gifts\/[\w-]+\.png))$/
const ofService = /^\/(?:uploads\/|images\/|api\/writing_v2_(?:post|answer)_media\.php\?)/

function assetUrl(path: string) {
  const [, own] = ownPictures.exec(path) ?? []
  if (own) return `/static${own}`
  return ofService.test(path) || writingIsPostImagePath(path) ? session.origin + path : path
}

/** A reply in which every picture has an address that can be shown, and what is empty is left out. */
export function withAssets(value: any, field = ''): any {
  if (typeof value === 'object' && value !== null) {
    const change = ([name, inner]: [string, unknown]) => [name, withAssets(inner ?? undefined, name)]
    // Gifts are sent by their keys, which may be numbers.
    const list = field === 'gift_catalog' ? undefined : parseList(value)
    return (
      list?.map((entry) => withAssets(entry, field)) ?? Object.fromEntries(Object.entries(value).map(change))
    )
  }
  const isPicture = pictureFields.includes(field) || /^\/images\/writing-v2\/gifts\//.test(value)
  return typeof value === 'string' && isPicture ? assetUrl(value) : value
}
