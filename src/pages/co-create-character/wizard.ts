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

/** A plan that the device has kept. What is never changed in place need not be watched inside. */
function revived(draft: Partial<CharacterPlan> | null): CharacterPlan {
  const plan = fillMissingFields(newPlan(), draft)
  for (const painted of [plan.painting, plan.portrait]) if (painted) markRaw(painted.payload)
  return { ...plan, pose: markRaw(plan.pose) }
}

const untouched = JSON.stringify(newPlan().traits)

/** Somebody on the way from a few traits to a portrait. It outlives its page, which the way to a purchase closes. */
export function useCharacterWizard(entry: Entry, draft: Partial<CharacterPlan> | null) {
  const plan = reactive(revived(draft)) as CharacterPlan
  const isOver = ref(false)
  const busy = ref(false)
  const sending = ref(false)
  let isPageOpen: StillWanted = () => false

  const { toast, showPageToast, hidePageToast } = usePageToast()
  // That a login has ended is said by the login page.
  const show = (text: string) => void (hasLoginToken() && showPageToast(text))
  const { user, refresh, change } = useCurrentUser()
  const race = useRace()
  const youngest = () => race.youngest.value
  const payload = () => buildCharacterPayload(plan, youngest())

  const creation = useCreation(plan, { youngest, show })
  const profile = useProfile(plan, { payload, show })
  const aiTexts = useAiTexts(plan, { payload, isWanted: () => isPageOpen(), show, onPaid: refresh })

  const mayGoOn = computed(() => {
    if (plan.step === stepOf.traits) return creation.areTraitsChosen()
    return profile.areTextsFilled() && !Object.values(aiTexts.running).some(Boolean)
  })

  /** From the traits and from the texts. */
  async function goNextStep() {
    if (busy.value || !mayGoOn.value) return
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
    unsaved: computed(() => (plan.step || JSON.stringify(plan.traits) !== untouched ? plan : null)),
    open(isOpen: StillWanted) {
      isPageOpen = isOpen
      void race.load()
      void refresh()
    },
    finish: () => void (isOver.value = true),

    toast,
    show,
    payload,
    race,
    aiTexts,
    painting: usePainting(plan, { payload, isWanted: () => isPageOpen(), onPaid: refresh }),
    stored: useStoredPortrait(plan, entry),

    balance: computed(() => numberOrZero(user.value.word_count)),
    refreshWordBalance: refresh,
    noteBalance: (word_count: number) => change({ word_count }),

    busy,
    /** The portrait, or the whole character, is on its way: the service takes it also when nobody waits. */
    sending,
    mayGoOn,
    goNextStep,
    goBack: () => void plan.step--,
  }
}

export type CharacterWizard = ReturnType<typeof useCharacterWizard>
