import type { Endpoint } from '../core/call.ts'
import { comicEditor } from './answers/comic_editor.ts'

export const comicEndpoints: Record<string, Endpoint> = {
  'comic_editor.php': comicEditor,
}
