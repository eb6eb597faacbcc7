import { computed, markRaw, reactive, ref } from 'vue'
import type { IsWanted } from '@/api/quote'
import { numberOrZero } from '@/api/replies'
import { usePageToast } from '@/components/creation/usePageToast'
import { useCurrentUser } from '@/composables/useCurrentUser'
import { fillMissingFields } from '@/composables/useUnsavedBackup'
import { hasLoginToken } from '@/shell/login-gates'
import type { PagePurpose } from './page-purpose'
import { buildCharacterPayload, newPlan, steps, type CharacterPlan } from './plan'
import { usePortraitGeneration } from './portrait/usePortraitGeneration'
import { useExistingCharacter } from './portrait/useExistingCharacter'
import { useAiTexts } from './texts/useAiTexts'
import { useProfileTexts } from './texts/useProfileTexts'
import { useCharacterCreation } from './traits/useCharacterCreation'
import { useHumanRace } from './traits/useHumanRace'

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
export function useCharacterWizard(purpose: PagePurpose, draft: Partial<CharacterPlan> | null) {
  const plan = reactive(restorePlan(draft)) as CharacterPlan
  const isOver = ref(false)
  const isSavingStep = ref(false)
  const sending = ref(false)
  let isPageOpen: IsWanted = () => false
  const isWanted: IsWanted = () => isPageOpen()

  const { toast, showPageToast, hidePageToast } = usePageToast()
  // Shows no message if the login has expired, because the login page has opened and tells the user about it.
  function showMessage(text: string) {
    if (hasLoginToken()) showPageToast(text)
  }
  const { user, refreshUser, applySavedChanges } = useCurrentUser()
  const race = useHumanRace()
  const minAge = () => race.minAge.value
  const buildPayload = () => buildCharacterPayload(plan, minAge())

  const creation = useCharacterCreation(plan, { minAge, showMessage })
  const profile = useProfileTexts(plan, { buildPayload, showMessage })
  const aiTexts = useAiTexts(plan, {
    buildPayload,
    isWanted,
    showMessage,
    onCreditsChanged: refreshUser,
  })

  const canContinue = computed(() => {
    if (plan.step === steps.traits) return creation.areTraitsChosen()
    return profile.areTextsFilled() && !Object.values(aiTexts.runningFields).some(Boolean)
  })

  /** Saves the traits or the texts, and opens the next step if that was successful. */
  async function goNextStep() {
    if (isSavingStep.value || !canContinue.value) return
    hidePageToast()
    isSavingStep.value = true
    const from = plan.step
    const isDone = await (from === steps.traits ? creation.ensureCharacter() : profile.moderateAndSave())
    isSavingStep.value = false
    if (isDone) plan.step = from + 1
  }

  return {
    purpose,
    isNew: purpose.mode === 'create',
    plan,
    isOver,
    unsavedDraft: computed(() => (plan.step || JSON.stringify(plan.traits) !== initialTraits ? plan : null)),
    open(isOpen: IsWanted) {
      isPageOpen = isOpen
      void race.load()
      void refreshUser()
    },
    discardDraft: () => void (isOver.value = true),
    /** Whether a page shows this wizard. The user may have left the first page and opened the wizard again. */
    isWanted,

    toast,
    showMessage,
    buildPayload,
    race,
    aiTexts,
    portraitGeneration: usePortraitGeneration(plan, {
      buildPayload,
      isWanted,
      onCreditsChanged: refreshUser,
    }),
    existingCharacter: useExistingCharacter(plan, purpose),

    balance: computed(() => numberOrZero(user.value.word_count)),
    refreshWordBalance: refreshUser,
    setBalance: (word_count: number) => applySavedChanges({ word_count }),

    isSavingStep,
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
