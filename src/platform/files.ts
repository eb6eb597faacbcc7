import { downloadInBrowser, pickFiles } from './browser-files'
import { localFile, type LocalFile } from './local-file'
import { native } from './runtime'

export type { LocalFile } from './local-file'

const phone = () => import('./phone-files')

export type PickedTextFile =
  { status: 'picked'; file: LocalFile; text: string } | { status: 'cancelled' } | { status: 'refused' }

/** No encoding takes more for a character. */
const mostBytes = 4

/** Text files from older Chinese systems are not written in UTF-8. A part may end within a character. */
async function readText(blob: Blob) {
  const bytes = await blob.arrayBuffer()
  const [first, second] = new Uint8Array(bytes)
  const decode = (encoding: string, fatal = false) =>
    new TextDecoder(encoding, { fatal }).decode(bytes, { stream: true })
  if (first === 0xff && second === 0xfe) return decode('utf-16le')
  try {
    return decode('utf-8', true)
  } catch {
    return decode('gb18030')
  }
}

/** Reads the beginning where only so many `characters` are wanted: a novel has millions. */
export async function pickTextFile(characters = Infinity): Promise<PickedTextFile> {
  const [file] = await pickFiles({ accept: '.txt,text/plain' })
  if (!file) return { status: 'cancelled' }
  try {
    const text = await readText(file.slice(0, characters * mostBytes))
    return { status: 'picked', file: localFile(file, file.name), text }
  } catch (error) {
    if (error instanceof DOMException && /NotAllowed|Security/.test(error.name)) return { status: 'refused' }
    throw error
  }
}

export async function saveFile(blob: Blob, name: string): Promise<void> {
  if (native) await (await phone()).keepFile(blob, name)
  else downloadInBrowser(blob, name)
}

/** Shows the file in the app that the phone has for it; rejects when there is none. */
export async function openDocument(blob: Blob, name: string): Promise<void> {
  if (!native) return downloadInBrowser(blob, name)
  const [{ FileViewer }, path] = await Promise.all([
    import('@capacitor/file-viewer'),
    phone().then((files) => files.lendFile(blob, name)),
  ])
  await FileViewer.openDocumentFromLocalPath({ path })
}

/** Keeps the file and resolves with what opens it; a browser shows its downloads by itself. */
export async function saveDocument(blob: Blob, name: string): Promise<() => Promise<void>> {
  await saveFile(blob, name)
  return native ? () => openDocument(blob, name) : async () => {}
}
