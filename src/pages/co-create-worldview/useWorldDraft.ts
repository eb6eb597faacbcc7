import { api } from '@/api'
import { isNotRefused } from '@/api/outcomes'
import type { ApiReply, Id } from '@/api/records/reply'
import type { RuleConfig } from '@/api/records/world'
import { isSuccess, replyData, readableReason, recordOrEmpty, replyText } from '@/api/replies'
import type { NoticeKind } from '@/shell/dialogs'
import { isDefaultUsername, openUsernameGate } from '@/shell/username-gate'
import { layoutRequestBody } from './geography/continents'
import type { WorldPlan } from './plan'
import { activeLevelSystem } from './rules/useRules'

const toJson = JSON.stringify

const ruleInstances = (rule_type: 'power_source' | 'power_limit', configs: Record<string, RuleConfig>) =>
  Object.values(configs).map((config) => ({ rule_type, ...config }))

const wasSaved = (save: Promise<ApiReply>) => save.then(isNotRefused, () => false)

/** The draft of the world on the service. Only its author can see it. */
export function useWorldDraft(plan: WorldPlan, showMessage: (text: string, kind?: NoticeKind) => void) {
  let pendingCreation: Promise<Id> | null = null

  async function createDraft(): Promise<Id> {
    if (isDefaultUsername()) {
      openUsernameGate({ action: '创建世界', redirectTo: '/pages/novels/novels' })
      return 0
    }
    const { config } = plan
    try {
      const reply = await api.createWorldDraft({
        name: '',
        world_type_id: config.world_type,
        power_source_ids: toJson(config.power_sources),
        power_level_id: config.power_level,
        power_limit_ids: toJson(config.power_limits),
        continent_id: config.continent,
        custom_continent: '',
        climate_ids: toJson(config.climates),
        terrain_ids: toJson(config.terrains),
        map_style_id: config.map_style,
        factions: toJson([]),
        era: toJson(config.era),
        config_snapshot: toJson(config),
      })
      const { worldview_id } = replyData(reply)
      if (isSuccess(reply) && worldview_id) return (plan.draftWorldId = worldview_id as Id)
      showMessage(`创建草稿失败：${replyText(reply, '请重试')}`)
    } catch (failure) {
      showMessage(['创建草稿失败', readableReason(failure)].filter(Boolean).join('：'))
    }
    return 0
  }

  /**
   * Returns the id of the draft, and creates the draft if there is none. Returns 0 if that fails. Calls at the same
   * time share one request.
   */
  async function ensureWorldDraft(): Promise<Id> {
    return plan.draftWorldId || (pendingCreation ??= createDraft().finally(() => (pendingCreation = null)))
  }

  /** Saves the continents, and creates the draft first if there is none. Resolves with false if either fails. */
  async function saveLayoutWithDraft() {
    const worldId = await ensureWorldDraft()
    if (!worldId) return false
    try {
      const reply = await api.saveWorldLayout(layoutRequestBody(worldId, plan.continents))
      if (!isSuccess(reply)) {
        showMessage(`保存世界布局失败：${replyText(reply, '请重试')}`)
        return false
      }
      const savedIds = recordOrEmpty(replyData(reply).id_mapping)
      for (const continent of plan.continents)
        if (continent.id in savedIds) Object.assign(continent, { id: savedIds[continent.id], is_tmp: false })
      return true
    } catch (failure) {
      showMessage(`保存失败：${readableReason(failure) || '网络错误'}`)
      return false
    }
  }

  /**
   * Saves the texts that the user has written about the rules of the world. `createDraft` sends which rules were
   * chosen.
   */
  async function saveWorldRules() {
    const { draftWorldId: worldview_id, ruleConfigs } = plan
    const levelSystem = activeLevelSystem(plan)
    if (!worldview_id) return
    const instances = [
      ...ruleInstances('power_source', ruleConfigs.power_sources),
      ...ruleInstances('power_limit', ruleConfigs.power_limits),
    ]
    const saveResults: boolean[] = []
    if (instances.length || plan.rulesSent) {
      plan.rulesSent = true
      saveResults.push(await wasSaved(api.saveRuleInstances({ worldview_id, instances })))
    }
    if (levelSystem)
      saveResults.push(await wasSaved(api.saveLevelSystem({ worldview_id, data: levelSystem })))
    if (saveResults.includes(false)) showMessage('规则保存失败，请返回上一步重试', 'error')
  }

  return { ensureWorldDraft, saveLayoutWithDraft, saveWorldRules }
}
