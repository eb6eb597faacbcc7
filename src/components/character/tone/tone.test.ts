import { beforeEach, expect, it, vi } from 'vitest'
import { lighten, samplePortraitTone } from './portrait-tone'
import { themeFromTone } from './theme'

const averageColour = vi.hoisted(() => vi.fn())
vi.mock('@/view-modules/picture-colour', async (original) => ({ ...(await original()), averageColour }))
beforeEach(() => void averageColour.mockReset())

it.each([
  [
    [255, 245, 232],
    { bg: 'rgb(90, 60, 22)', accent: 'rgb(255, 177, 77)', border: 'hsla(34, 50%, 100%, 0.08)' },
  ],
  [[128, 128, 128], { accent: 'rgb(190, 141, 141)', border: 'hsla(0, 13%, 100%, 0.08)' }],
  [[255, 0, 0], { accent: 'rgb(255, 77, 77)', 'accent-lux': 'rgb(255, 140, 26)' }],
] as const)('the colours of a character page match the colour %j of the portrait', (tone, colours) => {
  const expected = Object.entries(colours).map(([name, colour]) => [`--cd-${name}`, colour])
  expect(themeFromTone(tone)).toMatchObject(Object.fromEntries(expected))
})

it('the colour of a portrait is cached, but a portrait that failed to load is tried again', async () => {
  const portrait = { portrait_thumb_url: 'https://pictures.test/1.png', portrait_url: '/2.png' }
  averageColour.mockResolvedValueOnce(undefined).mockResolvedValue([0, 0, 0])
  expect(await samplePortraitTone(portrait)).toEqual([255, 245, 232])
  expect(await samplePortraitTone(portrait)).toEqual(lighten([0, 0, 0]))
  expect(await samplePortraitTone(portrait)).toEqual([140, 140, 140])
  expect(averageColour).toHaveBeenCalledTimes(2)
})

it('the page of a character without a portrait has the default colour, and no image is loaded', async () => {
  expect(await samplePortraitTone({ name: '阿迟' })).toEqual([255, 245, 232])
  expect(averageColour).not.toHaveBeenCalled()
})

it('if a portrait does not load within four seconds, the page of the character has the default colour', async () => {
  vi.useFakeTimers()
  averageColour.mockImplementation(
    (_, { signal }) => new Promise((_, fail) => signal.addEventListener('abort', fail)),
  )
  const tone = samplePortraitTone({ avatar: 'https://pictures.test/slow.png' })
  await vi.advanceTimersByTimeAsync(4000)
  expect(await tone).toEqual([255, 245, 232])
  vi.useRealTimers()
})
