import createPurifier from 'dompurify'
import { BUILT_IN_ORIGIN } from '@/api/origin'
import { resolveCoverUrl } from './asset-url'

/** One of our own: rules that another user of the package sets do not reach it. */
const purifier = createPurifier(window)

const emphasis = 'a b big br cite code del em font i ins mark q s small span strike strong sub sup u'
const blocks = 'blockquote center div figcaption figure h1 h2 h3 h4 h5 h6 hr p pre section dl dt dd li ol ul'
const tables = 'caption col colgroup table tbody td tfoot th thead tr'
const textTags = [emphasis, blocks, tables].join(' ').split(' ')
const textAttributes = ['href', 'title', 'colspan', 'rowspan', 'start']
const pictureAttributes = ['src', 'alt', 'width', 'height', 'align', 'color', 'style']

/**
 * HTML from outside, reduced to formatted text, lists, tables and links; with `illustrated` also pictures and the
 * colours and sizes that its author has set. Nothing in it runs, and it loads nothing but those pictures.
 */
export function cleanHtml(html: unknown, { illustrated = false } = {}): DocumentFragment {
  const fragment = purifier.sanitize(String(html ?? ''), {
    ALLOWED_TAGS: illustrated ? [...textTags, 'img'] : textTags,
    ALLOWED_ATTR: illustrated ? [...textAttributes, ...pictureAttributes] : textAttributes,
    ALLOW_DATA_ATTR: false,
    ALLOW_ARIA_ATTR: false,
    RETURN_DOM_FRAGMENT: true,
  })!
  fragment.querySelectorAll<HTMLElement>('[style]').forEach(calmStyle)
  fragment.querySelectorAll('img').forEach(completePicture)
  fragment.querySelectorAll('a[href^="//"]').forEach(completeLink)
  return fragment
}

const loads = /(url|image|set|src|attr)\(/i
/** Or hides something behind a variable or an escape. Long articles have thousands of styles, nearly all of them plain. */
const isSuspicious = (style: string) => loads.test(style) || /position|var\(|--|\\/i.test(style)

/** Nothing leaves its place or loads an address. What is built with `var()` has no value here, and goes too. */
function calmStyle(element: HTMLElement) {
  const { style } = element
  if (!isSuspicious(element.getAttribute('style')!)) return
  const kept = Array.from(style)
    .filter((name) => name !== 'position' && !name.startsWith('--'))
    .map((name) => [name, style.getPropertyValue(name)])
    .filter(([, value]) => value && !loads.test(value))
  element.setAttribute('style', kept.map((pair) => pair.join(': ')).join('; '))
}

function completePicture(picture: HTMLImageElement) {
  const address = resolveCoverUrl(picture.getAttribute('src')?.trim(), BUILT_IN_ORIGIN)
  if (!address) return picture.remove()
  picture.setAttribute('src', address)
  picture.setAttribute('loading', 'lazy')
  picture.classList.toggle('has-width', Boolean(picture.style.width || picture.getAttribute('width')))
}

/** Without its scheme the address of another website would pass for a path on our own. */
const completeLink = (link: Element) => link.setAttribute('href', `https:${link.getAttribute('href')}`)
