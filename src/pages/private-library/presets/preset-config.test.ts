import { expect, it } from 'vitest'
import { isSameConfig } from './preset-config'

const sent = {
  public_libraries: [3],
  private_libraries: { scenarios: [{ id: 1, name: '', is_public: false }], styles: [] },
}

it.each<[string, any, boolean]>([
  [
    'the same as another one if only an empty name is stored differently',
    { scenarios: [{ id: '1', name: null, is_public: 0 }] },
    true,
  ],
  ['different if it contains another entry', { scenarios: [{ id: 2, name: '' }] }, false],
  [
    'different if it contains an entry of another kind with the same id',
    { styles: [{ id: 1, name: '' }] },
    false,
  ],
])('a library preset counts as %s', (_, private_libraries, isSame) => {
  expect(isSameConfig({ public_libraries: ['3'], private_libraries }, sent)).toBe(isSame)
})
