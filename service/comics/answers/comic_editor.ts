import type { Endpoint } from '../../core/call.ts'
import { comicLayers } from './layers.ts'
import { comicPages } from './pages.ts'
import { comicProjects } from './projects.ts'
import { comicPublishing } from './publishing.ts'
import { comicRenders } from './renders.ts'
import { comicScenes } from './scenes.ts'
import { comicShots } from './shots.ts'

export const comicEditor: Endpoint = {
  ...comicProjects,
  ...comicPages,
  ...comicShots,
  ...comicRenders,
  ...comicScenes,
  ...comicLayers,
  ...comicPublishing,
}
