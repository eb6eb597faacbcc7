import type { RuleOption } from '@/api/records/world'
import { includesId, isExplicitlyFalse, isSameId } from '@/api/replies'
import type { WorldPlan } from '../plan'
import type { Catalogues } from '../useCatalogues'

/** The "none" option of each list. Choosing it deselects all others. */
export const noneOptionNames = { power_sources: '无特殊力量', power_limits: '无限制条件' }
export type RuleKind = keyof typeof noneOptionNames

const isConfigurable = ({ is_customizable }: RuleOption) => !isExplicitlyFalse(is_customizable)

/**
 * Returns the level system (the ranks that characters can reach) as the user has described it. Returns null if there
 * is none, or if the user has chosen another kind of level system since.
 */
export const activeLevelSystem = ({ config, levelSystem }: WorldPlan) =>
  levelSystem && isSameId(levelSystem.option_id, config.power_level) ? levelSystem : null

/**
 * Selects and deselects the rules of the world: its special powers, the ranks that characters can reach, and what it
 * costs to use the powers.
 */
export function useRules({ config, ruleConfigs, typedRules }: WorldPlan, catalogues: Catalogues) {
  const isChosen = (kind: RuleKind, { id }: RuleOption) => includesId(config[kind], id)

  function removeRuleSelection(kind: RuleKind, { id }: RuleOption) {
    config[kind] = config[kind].filter((chosen) => !isSameId(chosen, id))
    delete ruleConfigs[kind][id]
  }

  /**
   * Called when the user chooses the "none" option, perhaps by mistake. This choice deselects all other rules, so the
   * texts that the user has written about them are kept as drafts.
   */
  function keepTextsAsDrafts(kind: RuleKind) {
    for (const { option_id, custom_name, fields } of Object.values(ruleConfigs[kind]))
      typedRules[`${kind} ${option_id}`] ??= { custom_name, fields }
  }

  function choose(kind: RuleKind, option: RuleOption) {
    if (option.name === noneOptionNames[kind]) {
      keepTextsAsDrafts(kind)
      config[kind] = []
      ruleConfigs[kind] = {}
    } else {
      const noneOption = catalogues.options[kind].find(({ name }) => name === noneOptionNames[kind])
      if (noneOption) removeRuleSelection(kind, noneOption)
    }
    config[kind].push(option.id)
  }

  /**
   * Selects the tapped rule. If it is already selected, deselects it, unless it has a sheet in which the user
   * describes it. Returns true if the rule has such a sheet, which the caller then opens.
   */
  function tapRule(kind: RuleKind, option: RuleOption) {
    const hasSheet = isConfigurable(option) && option.name !== noneOptionNames[kind]
    if (!isChosen(kind, option)) choose(kind, option)
    else if (!hasSheet) removeRuleSelection(kind, option)
    // Deselecting a rule deletes the user's text about it. A rule with a sheet can have such a text, so it is only
    // deselected by a button in the sheet, and not by a stray tap.
    return hasSheet
  }

  const isLevelChosen = ({ id }: RuleOption) => isSameId(config.power_level, id)

  /**
   * The user can describe each chosen rule, such as a special power. Returns the names of those with an unsaved
   * description.
   */
  function unsavedRuleNames() {
    const { power_sources, power_levels, power_limits } = catalogues.options
    const chosen = {
      power_sources: power_sources.filter((option) => isChosen('power_sources', option)),
      power_levels: power_levels.filter(isLevelChosen),
      power_limits: power_limits.filter((option) => isChosen('power_limits', option)),
    }
    return Object.entries(chosen).flatMap(([kind, options]) =>
      options.filter(({ id }) => `${kind} ${id}` in typedRules).map(({ name }) => name),
    )
  }

  return {
    isChosen,
    tapRule,
    removeRuleSelection,
    unsavedRuleNames,
    isLevelChosen,
    choosePowerLevel: ({ id }: RuleOption) => void (config.power_level = id),
  }
}
