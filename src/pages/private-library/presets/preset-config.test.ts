import { expect, it } from 'vitest'
import { isSameConfig } from './preset-config'

const sent = {
  public_libraries: [3],
  private_libraries: { scenarios: [{ id: 1, name: '', is_public: false }], styles: [] },
}

it.each<[string, any, boolean]>([
  [
    'equal if they select the same entries, even if the ids and names of these are stored in another form',
    { scenarios: [{ id: '1', name: null, is_public: 0 }] },
    true,
  ],
  ['different if they select different entries', { scenarios: [{ id: 2, name: '' }] }, false],
  [
    'different if the selected entries have the same id, but are of different kinds',
    { styles: [{ id: 1, name: '' }] },
    false,
  ],
])('two library presets count as %s', (_, private_libraries, isSame) => {
  expect(isSameConfig({ public_libraries: ['3'], private_libraries }, sent)).toBe(isSame)
})
