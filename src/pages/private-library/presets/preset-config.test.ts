import { expect, it } from 'vitest'
import { isSameChoice } from './preset-config'

const sent = {
  public_libraries: [3],
  private_libraries: { scenarios: [{ id: 1, name: '', is_public: false }], styles: [] },
}

it.each<[string, any, boolean]>([
  [
    'that stores the empty name of an entry as null selects the same entries',
    { scenarios: [{ id: '1', name: null, is_public: 0 }] },
    true,
  ],
  ['with another entry selects different entries', { scenarios: [{ id: 2, name: '' }] }, false],
  [
    'with an entry of another kind but the same id selects different entries',
    { styles: [{ id: 1, name: '' }] },
    false,
  ],
])('a preset %s', (_, private_libraries, isSame) => {
  expect(isSameChoice({ public_libraries: ['3'], private_libraries }, sent)).toBe(isSame)
})
