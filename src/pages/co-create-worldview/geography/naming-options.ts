import type { MapElement } from '@/api/records/world'
import type { Continent } from './continents'
import { gridOf, type GridCell } from './grid'
import type { NamingOptions } from './place-text'

export const nameOf = ({ custom_name, template_name }: Continent) => custom_name || template_name

/** Pass `cancelAdding` if the user has only just added the continent: the cancel button then removes it again. */
export const continentNamingOptions = (continent: Continent, cancelAdding?: () => void): NamingOptions => ({
  kind: 'continent',
  place: continent,
  stored: { name: nameOf(continent), desc: continent.custom_desc },
  promptFields: { continent_template_name: continent.template_name || continent.custom_name || '' },
  cancelText: cancelAdding ? '取消添加' : '取消',
  cancel: cancelAdding,
  save: ({ name, desc }) => Object.assign(continent, { custom_name: name, custom_desc: desc }),
})

export const regionNamingOptions = (
  cell: GridCell,
  continent: Continent,
  element?: MapElement,
): NamingOptions => ({
  kind: 'region',
  place: cell,
  stored: { name: cell.region_name, desc: cell.region_desc },
  promptFields: { continent_template_name: nameOf(continent) || '', element_type: element?.name ?? '' },
  cancelText: '不需要命名',
  save: ({ name, desc }) => Object.assign(cell, { region_name: name, region_desc: desc }),
})

const isUnsaved = ({ place: { typed }, stored }: NamingOptions) =>
  typed !== undefined && (typed.name !== stored.name || typed.desc !== stored.desc)

/** Returns the names of all places for which the user has typed texts but not saved them. */
export const unsavedPlaceNames = (continents: Continent[]) =>
  continents
    .flatMap((continent) => [
      continentNamingOptions(continent),
      ...gridOf(continent)
        .flat()
        .map((cell) => regionNamingOptions(cell, continent)),
    ])
    .filter(isUnsaved)
    .map(({ place, stored }) => stored.name || place.typed!.name || '未命名的区域')
