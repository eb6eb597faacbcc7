import type { Endpoint } from '../../core/call.ts'
import { comicPages } from './pages.ts'
import { comicProjects } from './projects.ts'

export const comicEditor: Endpoint = { ...comicProjects, ...comicPages }
