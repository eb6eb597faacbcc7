import { expect, it } from 'vitest'
import { cardLook, cardTextLook, libraryCardHash, popularityTag } from './card-style'

const accent = (opacity: number) => `1px solid rgb(255 107 53 / ${opacity})`

it.each([
  {
    id: 1,
    hash: 49,
    frame: { padding: '8px', borderRadius: '10px', boxShadow: 'none', border: accent(0.02) },
    text: { avatar: 20, title: 16, titleWeight: 600, descriptionLines: 3 },
  },
  {
    id: 12,
    hash: 1569,
    frame: {
      padding: '8px',
      borderRadius: '14px',
      boxShadow: expect.stringContaining('255 107 53'),
      border: 'none',
    },
    text: { avatar: 20, title: 16, descriptionLines: 3 },
  },
  {
    id: '123',
    hash: 48690,
    frame: { padding: '10px', borderRadius: '12px', border: accent(0.12) },
    text: { avatar: 18, title: 14, descriptionLines: 2 },
  },
])('the card of the library with the id $id always has the same design', ({ id, hash, frame, text }) => {
  expect(libraryCardHash(id)).toBe(hash)
  expect(cardLook({ id })).toMatchObject(frame)
  expect(cardTextLook({ id })).toMatchObject(text)
})

it('the card of a library is drawn with all its colours and sizes even if the library has a very long id', () => {
  const id = '99999999999999999999'
  expect(libraryCardHash(id)).toBeGreaterThanOrEqual(0)
  expect(Object.values({ ...cardLook({ id }), ...cardTextLook({ id }) })).not.toContain(undefined)
})

it.each([
  ['that was used 1001 times is 🔥超热门', 1001, '🔥超热门'],
  ['that was used 1000 times is ⭐很受欢迎', 1000, '⭐很受欢迎'],
  [
    'that was used 501 times is ⭐很受欢迎, even if the service sends the number as a text',
    '501',
    '⭐很受欢迎',
  ],
  ['that was used 500 times is 👍推荐', 500, '👍推荐'],
  ['that was used only 100 times is hidden', 100, undefined],
  ['is hidden if the service does not say how often the library was used', undefined, undefined],
])('the popularity tag of a library %s', (_, use_count, tag) =>
  expect(popularityTag({ use_count: use_count as number })).toBe(tag),
)
