import type { RuleOption } from '@/api/records/world'
import { includesId, isExplicitlyFalse, isSameId } from '@/api/replies'
import type { WorldPlan } from '../plan'
import type { Catalogues } from '../useCatalogues'

/** The "none" option of each list. Choosing it deselects all others. */
export const noneOptionNames = { power_sources: '无特殊力量', power_limits: '无限制条件' }
export type RuleKind = keyof typeof noneOptionNames

const isConfigurable = ({ is_customizable }: RuleOption) => !isExplicitlyFalse(is_customizable)

/**
 * Returns the level system that the user has written for the chosen option of 有无等级体系, or null if there is none. After
 * the user chooses another option, the plan still holds the old option's system, which is ignored here.
 */
export const activeLevelSystem = ({ config, levelSystem }: WorldPlan) =>
  levelSystem && isSameId(levelSystem.option_id, config.power_level) ? levelSystem : null

/** Selects and deselects the powers, the level system and the conditions of the world. */
export function useRules({ config, ruleConfigs, typedRules }: WorldPlan, catalogues: Catalogues) {
  const isChosen = (kind: RuleKind, { id }: RuleOption) => includesId(config[kind], id)

  function removeRuleSelection(kind: RuleKind, { id }: RuleOption) {
    config[kind] = config[kind].filter((chosen) => !isSameId(chosen, id))
    delete ruleConfigs[kind][id]
  }

  /**
   * Called when the user chooses the "none" option, perhaps by mistake. Keeps what they wrote about the deselected
   * rules as drafts.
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

  /** Selects a rule, or deselects one that has no sheet. Returns whether the rule's sheet should open. */
  function tapRule(kind: RuleKind, option: RuleOption) {
    const hasSheet = isConfigurable(option) && option.name !== noneOptionNames[kind]
    if (!isChosen(kind, option)) choose(kind, option)
    else if (!hasSheet) removeRuleSelection(kind, option)
    // A selected rule that has a sheet is only deselected by a button in that sheet, so that a stray tap deletes no
    // text.
    return hasSheet
  }

  const isLevelChosen = ({ id }: RuleOption) => isSameId(config.power_level, id)

  /** Returns the names of the chosen options whose sheets have unsaved texts. */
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
