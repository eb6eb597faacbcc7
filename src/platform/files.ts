import { downloadInBrowser, pickFiles } from './browser-files'
import { createLocalFile, type LocalFile } from './local-file'
import { hasPhonePlugins } from './runtime'

export type { LocalFile } from './local-file'

const loadPhoneFiles = () => import('./phone-files')

export type PickedTextFile =
  { status: 'picked'; file: LocalFile; text: string } | { status: 'cancelled' } | { status: 'refused' }

/** The most bytes that a character needs in UTF-8 or GB18030. */
const maxBytesPerCharacter = 4

/**
 * Decodes a text file. Files from older Chinese systems use GB18030 instead of UTF-8. `stream` is set because the
 * text may end in the middle of a character if only the beginning of the file was read.
 */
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

/**
 * Lets the user pick a text file and reads it. A novel can have millions of characters: if its beginning is enough,
 * pass the number of `characters` that are needed.
 */
export async function pickTextFile(characters = Infinity): Promise<PickedTextFile> {
  const [file] = await pickFiles({ accept: '.txt,text/plain' })
  if (!file) return { status: 'cancelled' }
  try {
    const text = await readText(file.slice(0, characters * maxBytesPerCharacter))
    return { status: 'picked', file: createLocalFile(file, file.name), text }
  } catch (error) {
    if (error instanceof DOMException && /NotAllowed|Security/.test(error.name)) return { status: 'refused' }
    throw error
  }
}

export async function saveFile(blob: Blob, name: string): Promise<void> {
  if (hasPhonePlugins) await (await loadPhoneFiles()).writeDocument(blob, name)
  else downloadInBrowser(blob, name)
}

/**
 * Opens the file in another app of the phone, and rejects if no app can show it. In a browser the file is downloaded.
 */
export async function openDocument(blob: Blob, name: string): Promise<void> {
  if (!hasPhonePlugins) return downloadInBrowser(blob, name)
  const [{ FileViewer }, path] = await Promise.all([
    import('@capacitor/file-viewer'),
    loadPhoneFiles().then((files) => files.writeTemporaryFile(blob, name)),
  ])
  await FileViewer.openDocumentFromLocalPath({ path })
}

/**
 * Saves a file. Resolves with a function that opens it. In a browser that function does nothing, because browsers
 * list their downloads themselves.
 */
export async function saveOpenableFile(blob: Blob, name: string): Promise<() => Promise<void>> {
  await saveFile(blob, name)
  return hasPhonePlugins ? () => openDocument(blob, name) : async () => {}
}
