import { expect, it } from 'vitest'
import { isSameChoice } from './preset-config'

const sent = {
  public_libraries: [3],
  private_libraries: { scenarios: [{ id: 1, name: '', is_public: false }], styles: [] },
}

it.each<[string, any, boolean]>([
  ['with no name for an empty one', { scenarios: [{ id: '1', name: null, is_public: 0 }] }, true],
  ['with another entry', { scenarios: [{ id: 2, name: '' }] }, false],
  ['with the entry as another kind', { styles: [{ id: 1, name: '' }] }, false],
])('what is stored %s is the same choice: %3$s', (_, private_libraries, isSame) => {
  expect(isSameChoice({ public_libraries: ['3'], private_libraries }, sent)).toBe(isSame)
})
