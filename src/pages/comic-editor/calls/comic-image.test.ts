import { expect, it, vi } from 'vitest'

vi.stubEnv('VITE_PICTURE_HOST', 'pictures.example')
const { addImageVersion, resizeImageUrl } = await import('./comic-image')

it('only pictures on the storage host are loaded in a smaller size', () => {
  const small = 'x-oss-process=image/resize,w_400,limit_0'
  expect(resizeImageUrl('https://pictures.example/a.png', 400)).toBe(
    `https://pictures.example/a.png?${small}`,
  )
  expect(resizeImageUrl('https://pictures.example/a.png?b=1', 400)).toContain(`?b=1&${small}`)
  expect(resizeImageUrl('/api/a.png', 400)).toBe('/api/a.png')
  expect(resizeImageUrl(undefined, 400)).toBe('')
})

it('the version of a picture is added to its URL, even if it is 0, but not if it is empty', () => {
  expect(addImageVersion('a.png?w=1', 0)).toBe('a.png?w=1&_v=0')
  expect(addImageVersion('a.png', '')).toBe('a.png')
})
