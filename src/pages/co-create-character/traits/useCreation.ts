import { api } from '@/api'
import { outcomeOf, refusalReason } from '@/api/outcomes'
import { replyData } from '@/api/replies'
import { hasPendingRequest } from '@/composables/create-paid-request'
import { isDefaultUsername, openUsernameGate } from '@/shell/username-gate'
import { buildCharacterPayload, type CharacterPlan } from '../plan'
import { dimensions } from './trait-choices'

interface Needs {
  youngest: () => number
  show: (text: string) => void
}

const pause = 5000
const failedText = '生成失败，请重试'

/**
 * The service gets to know the character by its traits. Others make another character, unless a portrait was paid for,
 * or may have been: then it learns them with the texts.
 */
export function useCreation(plan: CharacterPlan, { youngest, show }: Needs) {
  let lastAttempt = -Infinity

  const areTraitsChosen = () =>
    Boolean(plan.traits.era && plan.traits.gender) &&
    Number(plan.traits.age) >= youngest() &&
    dimensions.every(({ field }) => plan.traits[field])

  /** True when there is a character with these traits. */
  async function create() {
    if (plan.portrait || hasPendingRequest({ kind: 'portrait', subject: plan.characterId })) return true
    if (isDefaultUsername()) {
      openUsernameGate({ scene: '创建角色', redirectTo: '/pages/novels/novels' })
      return false
    }
    if (Date.now() - lastAttempt < pause) {
      show('操作太频繁，请稍后再试')
      return false
    }
    lastAttempt = Date.now()
    const { age } = buildCharacterPayload(plan, youngest())
    const reply = await outcomeOf(api.createCharacter({ ...plan.traits, age }))
    const { character_id } = replyData(reply)
    if (!character_id) {
      show(refusalReason(reply, failedText))
      return false
    }
    plan.characterId = character_id
    return true
  }

  return { areTraitsChosen, create }
}
