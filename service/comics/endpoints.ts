/*
 * Ties the comic API's script names to the endpoints that answer them.
 */
import type { Endpoint } from '../core/call.ts'
import { comic } from './answers/comic.ts'
import { comicEditor } from './answers/comic_editor.ts'

export const comicEndpoints: Record<string, Endpoint> = {
  'comic.php': comic,
  'comic_editor.php': comicEditor,
}
