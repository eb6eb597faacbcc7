import type { Store } from '../core/call.ts'
import { drawPicture, escapeText } from '../core/pictures.ts'
import { rowsOf } from '../core/rows.ts'
import { keepPicture } from '../core/uploads.ts'
import { marginsOf } from './bubbles.ts'
import { drawFrame, safeColour } from './frames.ts'
import { bubblePicture } from './layers.ts'
import { boxesOf, pageSize } from './layouts.ts'
import type { ComicLayerRow, ComicPageRow, ComicProjectRow, ComicShotRow } from './rows.ts'

export const storeDrawing = (store: Store, drawing: string) =>
  keepPicture(store, 'image/svg+xml', new TextEncoder().encode(drawing))

const wrapInSvg = (height: number, content: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="${pageSize.width}" height="${height}" viewBox="0 0 ${pageSize.width} ${height}">${content}</svg>`

/**
 * Draws an image of the local service again in another size. This is possible because the address of such an image
 * contains everything that is needed to draw it.
 */
const redraw = (path: string, width: number, height: number) =>
  drawPicture(path.replace(/\d+x\d+/, `${Math.round(width)}x${Math.round(height)}`)) ?? ''

function drawShotIn(layout: string, { slot_index, shot_image_url, crop }: ComicShotRow) {
  const box = boxesOf(layout)[slot_index]
  if (!box) return ''
  const { x, y, width, height } = box
  const middle = [width / 2, height / 2]
  const [panX, panY] = [(crop.panX * width) / 100, (crop.panY * height) / 100]
  const move = `translate(${middle}) scale(${crop.zoom}) translate(${panX - middle[0]} ${panY - middle[1]})`
  const drawing = redraw(shot_image_url, width, height)
  return `<svg x="${x}" y="${y}" width="${width}" height="${height}"><g transform="${move}">${drawing}</g></svg>`
}

const noMargins = { top: 0, right: 0, bottom: 0, left: 0 }

function drawLayer(layer: ComicLayerRow) {
  const { position_json, style_json, shape_json, content } = layer
  const bubble = bubblePicture(layer)
  const [w, h] = [
    (position_json.width * pageSize.width) / 100,
    (position_json.height * pageSize.height) / 100,
  ]
  const { top, right, bottom, left } = bubble ? marginsOf(shape_json.arrow ?? '') : noMargins
  // Font sizes are measured on a page that is 520 pixels wide.
  const size = ((Number(style_json.fontSize) || 12) * pageSize.width) / 520
  const charactersPerLine = Math.max(1, Math.floor((w * (90 - left - right)) / 100 / size))
  const lines = content.match(new RegExp(`.{1,${charactersPerLine}}`, 'gu'))?.slice(0, 6) ?? []
  const x = (w * (100 + left - right)) / 200
  const y = (h * (100 + top - bottom)) / 200 - (lines.length / 2 - 0.85) * size * 1.2
  const text = lines.map(
    (line, at) => `<tspan x="${x}" y="${y + at * size * 1.2}">${escapeText(line)}</tspan>`,
  )
  const place = `translate(${(position_json.left * pageSize.width) / 100} ${(position_json.top * pageSize.height) / 100})`
  return `<g transform="${place}">${bubble && redraw(bubble, w, h)}<text font-family="Noto Sans CJK SC, sans-serif" font-size="${size}" fill="${safeColour(style_json.color, '#1a1a1a')}" text-anchor="middle">${text.join('')}</text></g>`
}

function drawPage(store: Store, page: ComicPageRow) {
  const isOn = (row: { project_id: number; page_id: number }) => row.project_id && row.page_id === page.id
  const shots = rowsOf(store.comicShots).filter(isOn)
  const layers = rowsOf(store.comicLayers).filter(isOn)
  layers.sort((one, other) => one.z_index - other.z_index)
  return [
    `<rect width="${pageSize.width}" height="${pageSize.height}" fill="#fff"/>`,
    ...shots.map((shot) => drawShotIn(page.layout_code, shot)),
    page.frame_json ? drawFrame(page.layout_code, page.frame_json) : '',
    ...layers.map(drawLayer),
  ].join('')
}

export function mergePage(store: Store, page: ComicPageRow) {
  page.image_url = storeDrawing(store, wrapInSvg(pageSize.height, drawPage(store, page)))
  page.merge_status = 2
}

/**
 * Called for each status request of the app. To simulate the time that the work takes, the pictures and texts of a
 * page are merged into one image only after `merge_polls` status requests. Pages of submitted or published comics are
 * merged at once.
 */
export function advanceMerge(store: Store, page: ComicPageRow, { publish_status }: ComicProjectRow) {
  if (publish_status && !page.image_url) return mergePage(store, page)
  if (page.merge_status !== 1 || --page.merge_polls > 0) return
  if (!store.comicMergeFailure) return mergePage(store, page)
  Object.assign(page, { merge_status: 3, merge_error: store.comicMergeFailure })
}

/** Call this after each change of a page. The image of the whole page is then outdated and has to be made again. */
export function discardMergedImage(page: ComicPageRow) {
  Object.assign(page, { image_url: '', merge_status: 0, merge_error: '' })
}

/** Joins all pages into one long image, one below the other, and returns its address. */
export function storeLongImage(store: Store, pages: ComicPageRow[]) {
  const drawn = pages.map(
    (page, index) => `<g transform="translate(0 ${index * pageSize.height})">${drawPage(store, page)}</g>`,
  )
  return storeDrawing(store, wrapInSvg(pages.length * pageSize.height, drawn.join('')))
}

/**
 * Stores images that show only the lines around the pictures: one for the whole page, and one for each slot (the area
 * of one picture).
 */
export function storeFrameImages(store: Store, { layout_code, frame_json }: ComicPageRow) {
  if (!frame_json) return { page: '', slots: {} }
  const lines = drawFrame(layout_code, frame_json)
  const slots = boxesOf(layout_code).map(({ x, y, width, height }, index) => {
    const size = `width="${width}" height="${height}" viewBox="${x} ${y} ${width} ${height}"`
    const drawing = `<svg xmlns="http://www.w3.org/2000/svg" ${size} preserveAspectRatio="none">${lines}</svg>`
    return [index, storeDrawing(store, drawing)]
  })
  return { page: storeDrawing(store, wrapInSvg(pageSize.height, lines)), slots: Object.fromEntries(slots) }
}
