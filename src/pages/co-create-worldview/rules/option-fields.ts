import type { RuleOption, RuleOptionField, WorldLevel } from '@/api/records/world'
import { listOrEmpty, recordOrEmpty } from '@/api/replies'

/** Returns the fields that the user can fill in for an option. The list is empty if their JSON is invalid. */
export const parseOptionFields = (fields_json: string | undefined): RuleOptionField[] =>
  listOrEmpty(recordOrEmpty(fields_json).fields)

export const defaultsOf = (fields: RuleOptionField[]): Record<string, string> =>
  Object.fromEntries(fields.map((field) => [field.key, String(field.default ?? '')]))

export const emptyLevel = (): WorldLevel => ({ name: '', desc: '', features: '' })

/**
 * A level system is a list of ranks that characters can reach. The user chooses one of several kinds of level system,
 * or none. Returns the levels and texts that the service proposes for this choice. The user can edit them.
 */
export function proposedLevelSystem({ name, fields_json, default_levels_json }: RuleOption) {
  const defaults = defaultsOf(parseOptionFields(fields_json))
  const promotion = defaults['提升方式'] ?? ''
  const summary = defaults['体系概述'] ?? ''
  return {
    system_name: summary.slice(0, 20) || name,
    system_desc: summary,
    breakthrough_desc: promotion,
    power_gap_desc: defaults['等级间差距'] ?? '',
    promotion_way: promotion,
    levels: listOrEmpty<WorldLevel>(default_levels_json),
  }
}
