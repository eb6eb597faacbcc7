import { Directory, Filesystem } from '@capacitor/filesystem'
import { toBase64 } from './local-file'

/** In bytes. Phones end a name at 255, and albums add an ending of their own. */
const longestName = 250
const bytesIn = (text: string) => new TextEncoder().encode(text).length

/** Titles and addresses may not choose the folder, and a long one is cut before the ending. */
export function safeFileName(title: string, ending = '') {
  const safe = title.replace(/[\\/:*?"<>|\u0000-\u001f]/g, '_').replace(/^\.+/, '') || 'file'
  const characters = [...safe]
  while (bytesIn(characters.join('') + ending) > longestName) characters.pop()
  return characters.join('') + ending
}

async function write(blob: Blob, name: string, directory: Directory) {
  const [, title = '', ending] = /^(.*?)(\.\w{1,10})?$/s.exec(name)!
  const path = safeFileName(title, ending)
  // Older phones have no folder for documents before something stands in it.
  const { uri } = await Filesystem.writeFile({ path, directory, data: await toBase64(blob), recursive: true })
  return uri
}

/** For a moment, so that another app can take it. */
export const lendFile = (blob: Blob, name: string) => write(blob, name, Directory.Cache)

/** Where the user finds it; some phones allow the app its own folder only. */
export const keepFile = (blob: Blob, name: string) =>
  write(blob, name, Directory.Documents).catch(() => write(blob, name, Directory.Data))
