import { Directory, Filesystem } from '@capacitor/filesystem'
import { expect, test, vi } from 'vitest'
import { writeDocument } from './phone-files'

vi.mock('@capacitor/filesystem', () => ({
  Directory: { Documents: 'DOCUMENTS', Data: 'DATA' },
  Filesystem: { writeFile: vi.fn(async () => ({ uri: '' })) },
}))

test.each([
  ['the file keeps its name', '归舟.txt', '归舟.txt'],
  [
    'a name that is too long for the phone is shortened, but keeps its ending',
    `${'长'.repeat(84)}.txt`,
    `${'长'.repeat(82)}.txt`,
  ],
  [
    'a long name of emojis is shortened without cutting an emoji in half',
    `a${'🌊'.repeat(70)}.txt`,
    `a${'🌊'.repeat(61)}.txt`,
  ],
  [
    'characters that could lead to another folder are replaced in the name',
    '../../shared: 第1/2卷.txt',
    '_.._shared_ 第1_2卷.txt',
  ],
])('when a document is saved, a missing folder is created, and %s', async (_, name, path) => {
  await writeDocument(new Blob(['灯灭了。']), name)
  expect(Filesystem.writeFile).toHaveBeenLastCalledWith(
    expect.objectContaining({ path, directory: Directory.Documents, recursive: true }),
  )
})
