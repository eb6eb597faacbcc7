import { computed, inject, provide, reactive, ref, type InjectionKey } from 'vue'
import type { IsWanted } from '@/api/quote'
import type { Id } from '@/api/records/reply'
import type { MeetingEntry, StoryCastMember } from '@/api/records/world-story'
import type { Meeting } from '@/components/meeting/useMeeting'
import type { CreationDrawer } from '@/components/world/creation/request'
import { useCreationContext } from '@/components/world/creation/useCreationContext'
import { usePersistentWizard } from '@/composables/usePersistentWizard'
import { usePaidRequest } from '@/composables/usePaidRequest'
import { fillMissingFields } from '@/composables/useUnsavedBackup'
import { emitAppEvent } from '@/platform/events'
import { emptyPlan, isBegun, stepNumbers, type StoryPlan } from './plan'

/** The meeting in which the characters discuss the new story. It goes on while the user looks at another step. */
export interface StoryMeeting {
  /** The state and functions that discussions about new stories and about new chapters have in common. */
  baseMeeting: Meeting
  /** The id of the meeting. Empty if the characters have not discussed the story yet. */
  taskId: string
  running: boolean
  /** What the characters have said about the new story, and the opinions that the user has added. */
  discussion: MeetingEntry[]
  /** The credits that the characters' discussion has cost so far. */
  cost: number
  /**
   * The story's characters and readers (men or women) at the time of the discussion, as `meetingSubject` returns
   * them. If the user has changed them since, a new discussion is needed. Empty if there is no discussion.
   */
  discussedSubject: string
  /**
   * Call this before starting a new meeting (a discussion of the characters), which costs credits. If the reply to
   * the last start was lost, that meeting may have started all the same. The app then looks for it, or asks the user
   * whether to pay again. Resolves with false if no new meeting should be started.
   */
  confirmRetry(): Promise<boolean>
  /** Starts a new discussion between these characters. */
  start(attendants: StoryCastMember[]): Promise<void>
  /** Lets the characters continue the discussion, with the opinion that the user may have added. */
  continueDiscussion(): Promise<void>
  isSearching: boolean
  /**
   * Shows the latest discussion of the characters in this world, if there is one. Resolves with false if the service
   * cannot be reached. Then do not start a new discussion: the user may already have paid for one.
   *
   * If the story was created already, but the reply was lost, opens the story instead.
   */
  showLatest(): Promise<boolean>
}

/** The state that all steps of the wizard share. */
export interface StoryDrawer extends CreationDrawer<'quest' | 'titles' | 'cover' | 'creation'> {
  worldId: Id
  plan: StoryPlan
  /** Created anew each time the drawer opens. */
  meeting: StoryMeeting
  /**
   * The last request that started or continued a meeting. The user may close the drawer before the reply arrives.
   * When the drawer opens again, it waits for this reply before it looks for the latest meeting.
   */
  meetingRequest?: Promise<unknown>
  close(created?: boolean): void
  /** Call this when the story has been created. Closes the drawer, and the page of the world then opens the story. */
  finish(storyId?: Id): void
}

/**
 * Creates the state of the wizard. It outlives the drawer's component: a paid result that arrives after the drawer
 * was closed is still added to the plan.
 */
function createDrawer(worldId: Id, draft: Partial<StoryPlan> | null) {
  const isOver = ref(false)
  const newRequestState = () => usePaidRequest(() => drawer.isOpen())
  const drawer = reactive({
    worldId,
    step: stepNumbers.audience,
    plan: fillMissingFields(emptyPlan(), draft),
    requests: {
      quest: newRequestState(),
      titles: newRequestState(),
      cover: newRequestState(),
      creation: newRequestState(),
    },
    context: useCreationContext(worldId),
    isOpen: () => false,
    close: () => {},
    finish(storyId?: Id) {
      // The user may have opened the wizard again while the story was being created, and the app has already found it.
      if (isOver.value) return
      isOver.value = true
      emitAppEvent('worldStoryCreated', { worldId, storyId })
      if (drawer.isOpen()) drawer.close(true)
    },
  }) as unknown as StoryDrawer

  /**
   * The plan as it is stored on the device. If the characters have not replied to the user's last opinion, it is in the
   * input field again after a restart, because the service may not know it.
   */
  const storedPlan = () => ({
    ...drawer.plan,
    opinion: drawer.plan.opinion || drawer.meeting?.baseMeeting.unheardOpinion.value || '',
  })

  return {
    drawer,
    isOver,
    unsavedDraft: computed(() => (isBegun(drawer.plan) ? storedPlan() : null)),
    open(isOpen: IsWanted) {
      drawer.isOpen = isOpen
      drawer.step = stepNumbers.audience
    },
  }
}

const key: InjectionKey<StoryDrawer> = Symbol('story drawer')
export const useStoryDrawer = () => inject(key)!

/**
 * Opens the wizard in which the user creates a story in a world, or continues the one that the user has left
 * unfinished. The components of its steps get the wizard from `useStoryDrawer`.
 */
export function provideStoryDrawer(worldId: Id, close: StoryDrawer['close']): StoryDrawer {
  const { wizard, open } = usePersistentWizard(
    'world_story',
    String(worldId),
    (draft: Partial<StoryPlan> | null) => createDrawer(worldId, draft),
  )
  open()
  const { drawer } = wizard.value!
  drawer.close = close
  provide(key, drawer)
  return drawer
}
