import createPurifier from 'dompurify'
import { LIVE_SERVICE_ORIGIN } from '@/api/origin'
import { servicePictureUrl } from './asset-url'

/** A separate instance of DOMPurify, so that hooks and settings of other code do not apply here. */
const purifier = createPurifier(window)

const emphasis = 'a b big br cite code del em font i ins mark q s small span strike strong sub sup u'
const blocks = 'blockquote center div figcaption figure h1 h2 h3 h4 h5 h6 hr p pre section dl dt dd li ol ul'
const tables = 'caption col colgroup table tbody td tfoot th thead tr'
const textTags = [emphasis, blocks, tables].join(' ').split(' ')
const textAttributes = ['href', 'title', 'colspan', 'rowspan', 'start']
const pictureAttributes = ['src', 'alt', 'width', 'height', 'align', 'color', 'style']

/**
 * Removes everything from HTML except formatted text, lists, tables and links. With `keepsPictures`, pictures and the
 * colours and sizes set by the author stay as well. The result runs no scripts and loads nothing but those pictures.
 */
export function cleanHtml(
  html: unknown,
  { keepsPictures = false }: { keepsPictures?: boolean } = {},
): DocumentFragment {
  const fragment = purifier.sanitize(String(html ?? ''), {
    ALLOWED_TAGS: keepsPictures ? [...textTags, 'img'] : textTags,
    ALLOWED_ATTR: keepsPictures ? [...textAttributes, ...pictureAttributes] : textAttributes,
    ALLOW_DATA_ATTR: false,
    ALLOW_ARIA_ATTR: false,
    RETURN_DOM_FRAGMENT: true,
  })!
  fragment.querySelectorAll<HTMLElement>('[style]').forEach(removeUnsafeStyles)
  fragment.querySelectorAll('img').forEach(completeOrRemovePicture)
  fragment.querySelectorAll('a[href^="//"]').forEach(completeLink)
  return fragment
}

const cssUrlPattern = /(url|image|set|src|attr)\(/i
/**
 * Whether a style could load something from the network or move its element. Variables and escapes can hide both, so
 * they are suspicious as well. This quick check saves time: long articles have thousands of styles, and parsing them
 * all would be slow.
 */
const isSuspicious = (style: string) => cssUrlPattern.test(style) || /position|var\(|--|\\/i.test(style)

/**
 * Removes the parts of a style that load something from the network or move the element out of the text. Shorthands
 * that use `var()`, such as `background: var(--x)`, are removed as well, because the browser reports no value for
 * them.
 */
function removeUnsafeStyles(element: HTMLElement) {
  const { style } = element
  if (!isSuspicious(element.getAttribute('style')!)) return
  const kept = Array.from(style)
    .filter((name) => name !== 'position' && !name.startsWith('--'))
    .map((name) => [name, style.getPropertyValue(name)])
    .filter(([, value]) => value && !cssUrlPattern.test(value))
  element.setAttribute('style', kept.map((pair) => pair.join(': ')).join('; '))
}

function completeOrRemovePicture(picture: HTMLImageElement) {
  const address = servicePictureUrl(picture.getAttribute('src')?.trim(), LIVE_SERVICE_ORIGIN)
  if (!address) return picture.remove()
  picture.setAttribute('src', address)
  picture.setAttribute('loading', 'lazy')
  picture.classList.toggle('has-width', Boolean(picture.style.width || picture.getAttribute('width')))
}

/**
 * Adds `https:` to a link such as `//other.example/a`. Otherwise the app would take it for a path of its own website.
 */
const completeLink = (link: Element) => link.setAttribute('href', `https:${link.getAttribute('href')}`)
