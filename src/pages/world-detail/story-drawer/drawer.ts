import { computed, inject, provide, reactive, ref, type InjectionKey } from 'vue'
import type { StillWanted } from '@/api/quote'
import type { Id } from '@/api/records/reply'
import type { MeetingEntry } from '@/api/records/world-story'
import type { Meeting } from '@/components/meeting/useMeeting'
import type { CreationDrawer } from '@/components/world/creation/request'
import { useCreationContext } from '@/components/world/creation/useCreationContext'
import { usePersistentWizard } from '@/composables/usePersistentWizard'
import { usePaidRequest } from '@/composables/usePaidRequest'
import { fillMissingFields } from '@/composables/useUnsavedBackup'
import { emitAppEvent } from '@/platform/events'
import { emptyPlan, isBegun, stepOf, type StoryPlan } from './plan'

/** It goes on while its author looks at another one. */
export interface StoryMeeting {
  talk: Meeting
  /** Empty when there is none. */
  taskId: string
  running: boolean
  /** Opinions of the author included. */
  discussion: MeetingEntry[]
  /** Words that it has cost so far. */
  cost: number
  /** The `castKey` of the plan that it has discussed; empty without a discussion. */
  heldBy: string
  /** Asked before anything is said of a price. False where the last one is found, or waited for. */
  confirmRetry(): Promise<boolean>
  /** A new one, with the attendants of the plan. */
  start(): Promise<void>
  /** More of it, once its author has had a say. */
  goOn(): Promise<void>
  looking: boolean
  /** Leads to the latest one of this world, if any. False while the service cannot say: then none may be begun. */
  find(): Promise<boolean>
}

/** What all steps on the way to a story share. */
export interface StoryDrawer extends CreationDrawer<'quest' | 'titles' | 'cover' | 'creation'> {
  worldId: Id
  plan: StoryPlan
  /** A new one with every opening of the drawer. */
  meeting: StoryMeeting
  /** The last request for a meeting: the next opening finds that meeting only once it is answered. */
  meetingRequest?: Promise<unknown>
  close(created?: boolean): void
  /** The story exists. */
  finish(storyId?: Id): void
}

/** It outlives the drawer on the screen: what was paid for arrives also while that is closed. */
function prepareStory(worldId: Id, draft: Partial<StoryPlan> | null) {
  const isOver = ref(false)
  const paidRun = () => usePaidRequest(() => drawer.isOpen())
  const drawer = reactive({
    worldId,
    step: stepOf.positioning,
    plan: fillMissingFields(emptyPlan(), draft),
    runs: { quest: paidRun(), titles: paidRun(), cover: paidRun(), creation: paidRun() },
    context: useCreationContext(worldId),
    isOpen: () => false,
    close: () => {},
    finish(storyId?: Id) {
      isOver.value = true
      emitAppEvent('worldStoryCreated', { worldId, storyId })
      if (drawer.isOpen()) drawer.close(true)
    },
  }) as unknown as StoryDrawer

  return {
    drawer,
    isOver,
    unsaved: computed(() => (isBegun(drawer.plan) ? drawer.plan : null)),
    open(isOpen: StillWanted) {
      drawer.isOpen = isOpen
      drawer.step = stepOf.positioning
    },
  }
}

const key: InjectionKey<StoryDrawer> = Symbol('story drawer')
export const useStoryDrawer = () => inject(key)!

/** In the frame of the drawer, for the steps in it. */
export function provideStoryDrawer(worldId: Id, close: StoryDrawer['close']): StoryDrawer {
  const { wizard, open } = usePersistentWizard(
    'world_story',
    String(worldId),
    (draft: Partial<StoryPlan> | null) => prepareStory(worldId, draft),
  )
  open()
  const { drawer } = wizard.value!
  drawer.close = close
  provide(key, drawer)
  return drawer
}
