import { Directory, Filesystem } from '@capacitor/filesystem'
import { expect, test, vi } from 'vitest'
import { writeDocument } from './phone-files'

vi.mock('@capacitor/filesystem', () => ({
  Directory: { Documents: 'DOCUMENTS', Data: 'DATA' },
  Filesystem: { writeFile: vi.fn(async () => ({ uri: '' })) },
}))

test.each([
  ['归舟.txt', '归舟.txt'],
  [`${'长'.repeat(84)}.txt`, `${'长'.repeat(82)}.txt`],
  [`a${'🌊'.repeat(70)}.txt`, `a${'🌊'.repeat(61)}.txt`],
  ['../../shared: 第1/2卷.txt', '_.._shared_ 第1_2卷.txt'],
])('the file %s is saved as %s, and a missing folder is created', async (name, path) => {
  await writeDocument(new Blob(['灯灭了。']), name)
  expect(Filesystem.writeFile).toHaveBeenLastCalledWith(
    expect.objectContaining({ path, directory: Directory.Documents, recursive: true }),
  )
})
