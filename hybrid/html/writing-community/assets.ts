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

/** Pictures that are part of the app. Replies contain the path of the service's copy, but the app loads its own. */
const bundledPictures = /^\/images(\/writing-v2\/(?:[\w-]+\.(?:jpg|png|webp)|gifts\/[\w-]+\.png))$/
const servicePictures = /^\/(?:uploads\/|images\/|api\/writing_v2_(?:post|answer)_media\.php\?)/

function assetUrl(path: string) {
  const [, bundledPath] = bundledPictures.exec(path) ?? []
  if (bundledPath) return `/static${bundledPath}`
  return servicePictures.test(path) || writingIsPostImagePath(path) ? session.origin + path : path
}

/**
 * Prepares the data of a reply: paths of pictures become addresses that can be shown, null becomes undefined, and
 * lists that arrived as objects become arrays.
 */
export function prepareReplyData(value: any, field = ''): any {
  if (typeof value === 'object' && value !== null) {
    const change = ([name, inner]: [string, unknown]) => [name, prepareReplyData(inner ?? undefined, name)]
    // `parseList` turns a record into a list if its keys are numbers. The gift catalogue has to stay a record,
    // because the app sends the key of the chosen gift.
    const list = field === 'gift_catalog' ? undefined : parseList(value)
    return (
      list?.map((entry) => prepareReplyData(entry, field)) ??
      Object.fromEntries(Object.entries(value).map(change))
    )
  }
  const isPicture = pictureFields.includes(field) || /^\/images\/writing-v2\/gifts\//.test(value)
  return typeof value === 'string' && isPicture ? assetUrl(value) : value
}
