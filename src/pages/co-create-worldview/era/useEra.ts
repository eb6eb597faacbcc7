import { computed } from 'vue'
import type { EraDimension } from '@/api/records/world'
import type { WorldConfig } from '../plan'
import type { Catalogues } from '../useCatalogues'

type EraOption = EraDimension['options'][number]

/**
 * The era of the world. It has several dimensions, such as war and faith, and the user chooses one option for each.
 */
export function useEra(config: WorldConfig, catalogues: Catalogues) {
  const chooseEraOption = ({ dim_key }: EraDimension, { option_key }: EraOption) =>
    void (config.era[dim_key] = option_key)

  const eraComplete = computed(
    () =>
      catalogues.eraDimensions.length > 0 &&
      catalogues.eraDimensions.every(({ dim_key }) => config.era[dim_key]),
  )

  return { chooseEraOption, eraComplete }
}
