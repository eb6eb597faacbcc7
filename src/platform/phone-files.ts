import { Directory, Filesystem } from '@capacitor/filesystem'
import { toBase64 } from './local-file'

/** Names come from titles and addresses; they may not choose the folder. */
const safeFileName = (name: string) =>
  name
    .replace(/[\\/:*?"<>|\u0000-\u001f]/g, '_')
    .replace(/^\.+/, '')
    .slice(-120) || 'file'

async function write(blob: Blob, name: string, directory: Directory) {
  const path = safeFileName(name)
  const { uri } = await Filesystem.writeFile({ path, directory, data: await toBase64(blob) })
  return uri
}

/** For a moment, so that another app can take it. */
export const lendFile = (blob: Blob, name: string) => write(blob, name, Directory.Cache)

/** Where the user finds it; some phones allow the app its own folder only. */
export const keepFile = (blob: Blob, name: string) =>
  write(blob, name, Directory.Documents).catch(() => write(blob, name, Directory.Data))
