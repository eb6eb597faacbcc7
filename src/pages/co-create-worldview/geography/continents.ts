import type { Id } from '@/api/records/reply'
import type { PlacedContinent } from '@/api/records/world'
import type { PlaceText } from './place-text'

/** A continent on the world's canvas, with the grid in which the user places rivers, towns and other elements. */
export interface Continent extends PlacedContinent {
  /** Begins with "tmp_" until the continent is saved, when the service gives it an id. */
  id: Id
  is_tmp: boolean
  template_name: string
  template_icon: string
  grid_rows: number
  grid_cols: number
  grid_data: unknown[]
  /** The name and description that the user has typed in the naming dialog, but has not saved. */
  typed?: PlaceText
}

const minGapPct = 1

const isTooClose = (a: Continent, b: Continent) =>
  a.world_x_pct < b.world_x_pct + b.width_pct + minGapPct &&
  a.world_x_pct + a.width_pct + minGapPct > b.world_x_pct &&
  a.world_y_pct < b.world_y_pct + b.height_pct + minGapPct &&
  a.world_y_pct + a.height_pct + minGapPct > b.world_y_pct

/**
 * Whether any two continents are too close to each other. With `movedId`, only that continent is compared with the
 * others.
 */
export const continentsOverlap = (list: Continent[], movedId?: Id) =>
  list.some((one, index) =>
    list
      .slice(index + 1)
      .some(
        (other) =>
          (movedId === undefined || one.id === movedId || other.id === movedId) && isTooClose(one, other),
      ),
  )

/**
 * Returns the continents in the form in which the service stores them. New continents are sent with the id 0. The
 * reply contains their real ids, each with the `client_id` of its continent.
 */
export const layoutRequestBody = (worldview_id: Id, continents: Continent[]) => ({
  worldview_id,
  bg_type: 'ocean',
  continents: continents.map((continent) => ({
    client_id: continent.id,
    id: continent.is_tmp ? 0 : continent.id,
    template_id: continent.template_id,
    world_x_pct: continent.world_x_pct,
    world_y_pct: continent.world_y_pct,
    width_pct: continent.width_pct,
    height_pct: continent.height_pct,
    rotation: continent.rotation,
    custom_name: continent.custom_name,
    custom_desc: continent.custom_desc,
    z_index: continent.z_index,
  })),
})
