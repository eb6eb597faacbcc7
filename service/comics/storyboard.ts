import { picture } from '../core/pictures.ts'
import { addRow, rowsOf, type Table } from '../core/rows.ts'
import { pick } from '../core/seeding.ts'
import { bubblePicture, newLayer } from './layers.ts'
import { boxOf, boxesOf, layoutOf, pageSize } from './layouts.ts'
import type { ComicLayerRow, ComicPageRow, ComicProjectRow, ComicSceneRow, ComicShotRow } from './rows.ts'
import { addScenes } from './seed/scenes.ts'

interface Tables {
  comicPages: Table<ComicPageRow>
  comicShots: Table<ComicShotRow>
  comicScenes: Table<ComicSceneRow>
  comicLayers: Table<ComicLayerRow>
}

export interface Plan {
  pageCount: number
  /** The number of pages on which all pictures are drawn, counted from the first page. */
  drawnPageCount?: number
  /**
   * Whether the comic should look finished. Its pages then have a speech bubble and white lines between the pictures.
   */
  isFinished?: true
  /** The ids of the characters that appear in the comic. */
  cast: number[]
}

const pageLayouts = ['rows', 'opening', 'ending']
const shotTypes = ['远景', '中景', '特写', '全景', '过肩镜头', '近景']
const angles = ['平视', '俯视', '平视', '侧拍', '仰视', '背面']
const actions = [
  '提着灯走上石阶',
  '回头望向江面',
  '把信压在灯座底下',
  '推开半掩的门',
  '数着岸上的灯',
  '收起雨伞',
]
const hours = ['入夜', '三更', '清晨']
const skies = ['细雨', '起雾', '无风']

export const newPage = (project: ComicProjectRow, layout_code: string, page_label: string) => ({
  project_id: project.id,
  page_label,
  layout_code,
  frame_json: null,
  frame_png: '',
  image_url: '',
  merge_status: 0 as const,
  merge_error: '',
  merge_polls: 0,
})

export const newShot = (page: ComicPageRow, shot_no: number, slot_index: number) => ({
  project_id: page.project_id,
  page_id: page.id,
  shot_no,
  slot_index,
  shot_type: '中景',
  camera_angle: '平视',
  selected_scene_id: 0,
  scene_time: '',
  scene_weather: '',
  scene_place: '',
  scene_environment: '',
  scene_lighting: '',
  action_roles_json: [],
  crop: { zoom: 1, panX: 0, panY: 0 },
  shot_image_url: '',
  drawn: [],
  shot_status: 0 as const,
})

/**
 * Adds a new image to a shot (a picture of the comic) and shows it on the page. The image is as large as the area
 * that the shot fills there.
 */
export function addShotImage(shot: ComicShotRow, page: ComicPageRow, page_no: number, title: string) {
  const { width, height } = boxOf(page.layout_code, shot.slot_index)
  const name = [title, page_no, shot.shot_no, shot.drawn.length + 1].join('|')
  shot.shot_image_url = picture(width, height, name, 'shot')
  shot.drawn.push(shot.shot_image_url)
  shot.shot_status = 2
}

const speeches = [
  '昨天还是八盏。',
  '有人来过，而且认得我们的字。',
  '看它肯不肯亮到对岸。',
  '拆了，就得回。',
  '走到哪一级该回头？',
  '他们说的都是真的，只是各自少说了一句。',
  '只有我们醒着。',
]

/** The wide white lines between the pictures of a finished page. */
const gutters = Array.from({ length: 4 }, () => ({ style: 'single', color: '#ffffff', width: 14 }))

function addSpeech(table: Table<ComicLayerRow>, page: ComicPageRow, number: number) {
  const box = boxesOf(page.layout_code)[number % 2]
  const top = Math.round((box.y / pageSize.height) * 100) + 3
  const left = Math.round((box.x / pageSize.width) * 100) + (number % 2 ? 4 : 8)
  const layer = addRow<ComicLayerRow>(table, {
    ...newLayer,
    project_id: page.project_id,
    page_id: page.id,
    layer_type: 'bubble',
    layer_name: '气泡',
    content: pick(speeches, number),
    shape_json: { type: pick(['round', 'oval'], number), arrow: 'bottom-right' },
    style_json: { fontSize: 14, color: '#1a1a1a', background: '#ffffff', borderColor: '#000000' },
    position_json: { top, left, width: 38, height: 11 },
    auto_generated: true,
  })
  layer.bubble_png = bubblePicture(layer)
}

/** Divides a chapter into pages. The layout of a page determines how many shots it gets. */
export function addStoryboard(
  tables: Tables,
  project: ComicProjectRow,
  { pageCount, drawnPageCount = 0, isFinished, cast }: Plan,
) {
  const { comicPages, comicShots, comicScenes, comicLayers } = tables
  const hasScenes = rowsOf(comicScenes).some(({ project_id }) => project_id === project.id)
  if (!hasScenes) addScenes(comicScenes, project.id)
  const scenes = rowsOf(comicScenes).filter(({ project_id }) => project_id === project.id)
  for (let number = 1; number <= pageCount; number++) {
    const layout = pick(pageLayouts, number - 1)
    const page = addRow<ComicPageRow>(comicPages, newPage(project, layout, `第${number}页`))
    const count = layoutOf(layout)!.shot_count
    if (isFinished) {
      page.frame_json = { edges: {}, gutters }
      addSpeech(comicLayers, page, number)
    }
    for (let slot = 0; slot < count; slot++) {
      const shotIndex = (number - 1) * count + slot
      const character_id = pick(cast, shotIndex)
      const target = pick(cast, shotIndex + 1)
      const targets =
        shotIndex % 3 === 1 && target !== character_id ? [{ character_id: target, portrait_id: 0 }] : []
      const shot = addRow<ComicShotRow>(comicShots, {
        ...newShot(page, slot + 1, slot),
        shot_type: pick(shotTypes, shotIndex),
        camera_angle: pick(angles, shotIndex),
        scene_time: pick(hours, number),
        scene_weather: pick(skies, number),
        action_roles_json: character_id
          ? [{ character_id, portrait_id: 0, action: pick(actions, shotIndex), targets }]
          : [],
      })
      if (number > drawnPageCount) continue
      shot.selected_scene_id = pick(scenes, shotIndex).id
      // The first picture of each page also gets an older image, so that it has a history.
      for (let version = slot ? 1 : 0; version < 2; version++) addShotImage(shot, page, number, project.title)
    }
  }
}
