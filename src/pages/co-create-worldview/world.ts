import { computed, inject, provide, reactive, ref, type InjectionKey } from 'vue'
import { usePageToast } from '@/components/creation/usePageToast'
import { useModeration } from '@/composables/useModeration'
import { fillMissingFields, useUnsavedBackup } from '@/composables/useUnsavedBackup'
import { useWorldText } from './world-text/useWorldText'
import { useEra } from './era/useEra'
import { useWorldMap } from './map/useWorldMap'
import { newPlan, type WorldPlan } from './plan'
import { useGeneration } from './result/useGeneration'
import { useRules } from './rules/useRules'
import { useCatalogues } from './useCatalogues'
import { useClickLock } from './useClickLock'
import { useSteps } from './useSteps'
import { useWorldDraft } from './useWorldDraft'

/** The state that all steps of the wizard share. */
function createWorldWizard() {
  const plan = reactive(newPlan())
  /**
   * Keeps the plan on the device, because the page closes when the user goes to buy credits. Nothing is stored before
   * the user has made a choice about the era, in the first step.
   */
  const planBackup = useUnsavedBackup<WorldPlan>('world_plan', '', () =>
    Object.keys(plan.config.era).length ? plan : null,
  )
  Object.assign(plan, fillMissingFields(newPlan(), planBackup.read()))
  planBackup.start()

  const { toast, showPageToast, hidePageToast } = usePageToast()
  const clickLock = useClickLock(hidePageToast)
  const catalogues = useCatalogues(showPageToast)
  const era = useEra(plan.config, catalogues)
  const { moderating: isModerating, moderateTexts } = useModeration(showPageToast)
  const rules = useRules(plan, catalogues)
  const draft = useWorldDraft(plan, showPageToast)
  const steps = useSteps(plan, {
    eraComplete: () => era.eraComplete.value,
    unsavedRuleNames: rules.unsavedRuleNames,
    clickLock,
    draft,
    moderateTexts,
    showMessage: showPageToast,
  })

  const generation = useGeneration(hidePageToast)
  /**
   * Stores the plan at once, even after the page was closed. Does nothing if another page has replaced or deleted the
   * stored plan in the meantime.
   */
  const storePlan = () => void (planBackup.isChangedElsewhere() || planBackup.store())

  return {
    /**
     * Everything that the user has entered, and what AI has made. It is stored on the device until the world is
     * published or given up.
     */
    plan,
    catalogues,
    era,
    rules,
    steps,
    draft,
    generation,
    mapDrawing: useWorldMap(plan, { generation, clickLock, showMessage: showPageToast, storePlan }),
    worldText: useWorldText(plan, {
      eraComplete: () => era.eraComplete.value,
      generation,
      clickLock,
      moderateTexts,
      showMessage: showPageToast,
      storePlan,
    }),
    publishing: ref(false),
    /**
     * What the page shows: the steps of the wizard if the value is `idle`, otherwise the screen of that name in
     * `resultScreens`.
     */
    screen: computed(() => generation.runningKind.value ?? plan.resultPhase),
    clickLock,
    toast,
    showPageToast,
    hidePageToast,
    /** True while the service checks texts of the user for forbidden content. */
    isModerating,
    moderateTexts,
    storePlan,
    discardPlan: () => planBackup.discard(),
  }
}

export type WorldWizard = ReturnType<typeof createWorldWizard>

const key: InjectionKey<WorldWizard> = Symbol('world')

export function provideWorldWizard() {
  const wizard = createWorldWizard()
  provide(key, wizard)
  return wizard
}

export const useWorldWizard = () => inject(key)!
