import { api } from '@/api'
import { outcomeOf, refusalReason } from '@/api/outcomes'
import { replyData } from '@/api/replies'
import { hasPendingRequest } from '@/composables/create-paid-request'
import { isDefaultUsername, openUsernameGate } from '@/shell/username-gate'
import { buildCharacterPayload, type CharacterPlan } from '../plan'
import { traitGroups } from './trait-choices'

interface Options {
  minAge: () => number
  showMessage: (text: string) => void
}

const minIntervalMs = 5000
const failedText = '生成失败，请重试'

/**
 * Creates a character from the chosen traits. If the user returns to the traits later, a new character replaces the
 * first one. But a character with a portrait is kept: its changed traits are saved in the next step of the wizard.
 */
export function useCharacterCreation(plan: CharacterPlan, { minAge, showMessage }: Options) {
  let lastAttemptAt = -Infinity

  const areTraitsChosen = () =>
    Boolean(plan.traits.era && plan.traits.gender) &&
    Number(plan.traits.age) >= minAge() &&
    traitGroups.every(({ field }) => plan.traits[field])

  /**
   * Creates a character from the chosen traits. If the wizard already has a character, it is replaced, unless a
   * portrait of it exists or was requested. Resolves with false after a failure, and tells the user why.
   */
  async function ensureCharacter() {
    if (plan.portrait || hasPendingRequest({ kind: 'portrait', subject: plan.characterId })) return true
    if (isDefaultUsername()) {
      openUsernameGate({ action: '创建角色', redirectTo: '/pages/novels/novels' })
      return false
    }
    if (Date.now() - lastAttemptAt < minIntervalMs) {
      showMessage('操作太频繁，请稍后再试')
      return false
    }
    lastAttemptAt = Date.now()
    const { age } = buildCharacterPayload(plan, minAge())
    const reply = await outcomeOf(api.createCharacter({ ...plan.traits, age }))
    const { character_id } = replyData(reply)
    if (!character_id) {
      showMessage(refusalReason(reply, failedText))
      return false
    }
    plan.characterId = character_id
    return true
  }

  return { areTraitsChosen, ensureCharacter }
}
