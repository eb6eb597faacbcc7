import { computed } from 'vue'
import type { EraDimension } from '@/api/records/world'
import type { WorldConfig } from '../plan'
import type { Catalogues } from '../useCatalogues'

type EraOption = EraDimension['options'][number]

/** The choices that place the world in time. */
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
