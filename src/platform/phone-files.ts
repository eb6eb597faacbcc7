import { Directory, Filesystem } from '@capacitor/filesystem'
import { toBase64 } from './local-file'

/** Phones allow 255 bytes for a file name. Some are left free, because the photo album adds a suffix to the name. */
const maxNameBytes = 250
const byteLength = (text: string) => new TextEncoder().encode(text).length

/**
 * Turns a title into a file name. Replaces characters that could lead to another folder, and shortens the title
 * rather than the `ending`.
 */
export function safeFileName(title: string, ending = '') {
  const safe = title.replace(/[\\/:*?"<>|\u0000-\u001f]/g, '_').replace(/^\.+/, '') || 'file'
  const characters = [...safe]
  while (byteLength(characters.join('') + ending) > maxNameBytes) characters.pop()
  return characters.join('') + ending
}

async function write(blob: Blob, name: string, directory: Directory) {
  const [, title = '', ending] = /^(.*?)(\.\w{1,10})?$/s.exec(name)!
  const path = safeFileName(title, ending)
  // Older phones have no folder for documents until something is saved there: `recursive` creates it.
  const { uri } = await Filesystem.writeFile({ path, directory, data: await toBase64(blob), recursive: true })
  return uri
}

/** Writes a file to the cache folder, so that another app can open it. */
export const writeTemporaryFile = (blob: Blob, name: string) => write(blob, name, Directory.Cache)

/**
 * Writes a file to the documents folder, where the user can find it. Some phones let an app write only to its own
 * folder, which is used then.
 */
export const writeDocument = (blob: Blob, name: string) =>
  write(blob, name, Directory.Documents).catch(() => write(blob, name, Directory.Data))
