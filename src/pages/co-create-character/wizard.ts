import { computed, markRaw, reactive, ref } from 'vue'
import type { StillWanted } from '@/api/quote'
import { numberOrZero } from '@/api/replies'
import { usePageToast } from '@/components/creation/usePageToast'
import { useCurrentUser } from '@/composables/useCurrentUser'
import { fillMissingFields } from '@/composables/useUnsavedBackup'
import { hasLoginToken } from '@/shell/login-gates'
import type { Entry } from './entry'
import { buildCharacterPayload, newPlan, stepOf, type CharacterPlan } from './plan'
import { usePainting } from './portrait/usePainting'
import { useStoredPortrait } from './portrait/useStoredPortrait'
import { useAiTexts } from './texts/useAiTexts'
import { useProfile } from './texts/useProfile'
import { useCreation } from './traits/useCreation'
import { useRace } from './traits/useRace'

/**
 * Restores a plan that was stored on the device. Objects that never change in place are marked as raw, so that Vue
 * does not watch their fields.
 */
function restorePlan(draft: Partial<CharacterPlan> | null): CharacterPlan {
  const plan = fillMissingFields(newPlan(), draft)
  for (const painted of [plan.painting, plan.portrait]) if (painted) markRaw(painted.payload)
  return { ...plan, pose: markRaw(plan.pose) }
}

const initialTraits = JSON.stringify(newPlan().traits)

/**
 * The state of the wizard that creates a character. It is kept when the page closes, since the user may have left
 * only to buy credits.
 */
export function useCharacterWizard(entry: Entry, draft: Partial<CharacterPlan> | null) {
  const plan = reactive(restorePlan(draft)) as CharacterPlan
  const isOver = ref(false)
  const busy = ref(false)
  const sending = ref(false)
  let isPageOpen: StillWanted = () => false

  const { toast, showPageToast, hidePageToast } = usePageToast()
  // If the login has expired, the login page already tells the user.
  function showMessage(text: string) {
    if (hasLoginToken()) showPageToast(text)
  }
  const { user, refresh, change } = useCurrentUser()
  const race = useRace()
  const minAge = () => race.minAge.value
  const payload = () => buildCharacterPayload(plan, minAge())

  const creation = useCreation(plan, { minAge, showMessage })
  const profile = useProfile(plan, { payload, showMessage })
  const aiTexts = useAiTexts(plan, { payload, isWanted: () => isPageOpen(), showMessage, onPaid: refresh })

  const canContinue = computed(() => {
    if (plan.step === stepOf.traits) return creation.areTraitsChosen()
    return profile.areTextsFilled() && !Object.values(aiTexts.runningFields).some(Boolean)
  })

  /** Saves the traits or the texts, and opens the next step if that was successful. */
  async function goNextStep() {
    if (busy.value || !canContinue.value) return
    hidePageToast()
    busy.value = true
    const from = plan.step
    const isDone = await (from === stepOf.traits ? creation.create() : profile.save())
    busy.value = false
    if (isDone) plan.step = from + 1
  }

  return {
    entry,
    isNew: entry.mode === 'create',
    plan,
    isOver,
    unsaved: computed(() => (plan.step || JSON.stringify(plan.traits) !== initialTraits ? plan : null)),
    open(isOpen: StillWanted) {
      isPageOpen = isOpen
      void race.load()
      void refresh()
    },
    finish: () => void (isOver.value = true),

    toast,
    showMessage,
    payload,
    race,
    aiTexts,
    painting: usePainting(plan, { payload, isWanted: () => isPageOpen(), onPaid: refresh }),
    editedPortrait: useStoredPortrait(plan, entry),

    balance: computed(() => numberOrZero(user.value.word_count)),
    refreshBalance: refresh,
    setBalance: (word_count: number) => change({ word_count }),

    busy,
    /**
     * Whether the portrait or the character is being saved. The service finishes this even if the user leaves the
     * page.
     */
    sending,
    canContinue,
    goNextStep,
    goBack: () => void plan.step--,
  }
}

export type CharacterWizard = ReturnType<typeof useCharacterWizard>
