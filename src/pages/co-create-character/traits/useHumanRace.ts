import { computed, shallowRef } from 'vue'
import { api } from '@/api'
import type { Race } from '@/api/records/oc-character'
import { parseList } from '@/api/replies'
import { genders } from './trait-choices'

const defaultMinAge = 18

/**
 * Loads the minimum age and the genders of human characters. If the service does not say otherwise, the minimum age
 * is 18, and the genders are male and female.
 */
export function useHumanRace() {
  const race = shallowRef<Race>()

  async function load() {
    const reply = await api.getRaces().catch(() => null)
    const races = parseList<Race>(reply?.data ?? reply) ?? []
    race.value = races.find(({ code, race_code }) => [code, race_code].includes('human')) ?? races[0]
  }

  const minAge = computed(() => Number(race.value?.min_age) || defaultMinAge)
  const offeredGenders = computed(() => {
    const options = race.value?.gender_options
    const codes = parseList<string>(options) ?? String(options ?? '').split(/[\s,]+/)
    return genders.filter(({ code }) => code !== 'unknown' || codes.includes(code))
  })

  return { load, minAge, offeredGenders }
}
