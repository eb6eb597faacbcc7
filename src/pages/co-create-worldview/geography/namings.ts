import type { MapElement } from '@/api/records/world'
import type { Continent } from './continents'
import { gridOf, type GridCell } from './grid'
import type { PlaceNaming } from './place-text'

export const nameOf = ({ custom_name, template_name }: Continent) => custom_name || template_name

/** Pass `cancelAdding` if the user has only just added the continent: the cancel button then removes it again. */
export const continentNaming = (continent: Continent, cancelAdding?: () => void): PlaceNaming => ({
  kind: 'continent',
  place: continent,
  stored: { name: nameOf(continent), desc: continent.custom_desc },
  subject: { continent_template_name: continent.template_name || continent.custom_name || '' },
  cancelText: cancelAdding ? '取消添加' : '取消',
  cancel: cancelAdding,
  save: ({ name, desc }) => Object.assign(continent, { custom_name: name, custom_desc: desc }),
})

export const regionNaming = (cell: GridCell, continent: Continent, element?: MapElement): PlaceNaming => ({
  kind: 'region',
  place: cell,
  stored: { name: cell.region_name, desc: cell.region_desc },
  subject: { continent_template_name: nameOf(continent) || '', element_type: element?.name ?? '' },
  cancelText: '不需要命名',
  save: ({ name, desc }) => Object.assign(cell, { region_name: name, region_desc: desc }),
})

const isUnsaved = ({ place: { typed }, stored }: PlaceNaming) =>
  typed !== undefined && (typed.name !== stored.name || typed.desc !== stored.desc)

/** Returns the names of all places for which the user has typed texts but not saved them. */
export const unsavedPlaces = (continents: Continent[]) =>
  continents
    .flatMap((continent) => [
      continentNaming(continent),
      ...gridOf(continent)
        .flat()
        .map((cell) => regionNaming(cell, continent)),
    ])
    .filter(isUnsaved)
    .map(({ place, stored }) => stored.name || place.typed!.name || '未命名的区域')
