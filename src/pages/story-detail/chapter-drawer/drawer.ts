import { computed, inject, provide, reactive, ref, toRef, type InjectionKey } from 'vue'
import type { IsWanted } from '@/api/quote'
import type { Id } from '@/api/records/reply'
import type { StoryDetail, StoryMember } from '@/api/records/world'
import type { StoryChapter } from '@/api/records/world-story'
import type { CreationDrawer } from '@/components/world/creation/request'
import { useCreationContext } from '@/components/world/creation/useCreationContext'
import { usePersistentWizard } from '@/composables/usePersistentWizard'
import { usePaidRequest } from '@/composables/usePaidRequest'
import { fillMissingFields } from '@/composables/useUnsavedBackup'
import { idOf, membersOf } from './cast/members'
import type { ChapterMeeting } from './meeting/useChapterMeeting'
import { emptyPlan, isBegun, hasBeenCreated, stepNumbers, type ChapterPlan } from './plan'

/** The state of the wizard for a new chapter. All steps share it. */
export interface ChapterDrawer extends CreationDrawer<'quest' | 'titles' | 'creation'> {
  /** The newest version of the story that its page has loaded. */
  story: StoryDetail
  /** The chapter before the new one. Null if the story has no chapter yet. */
  lastChapter: StoryChapter | null
  plan: ChapterPlan
  members: StoryMember[]
  /** The characters that appear in the new chapter, in the order of `members`. */
  appearingMembers: StoryMember[]
  attendingMembers: StoryMember[]
  /**
   * Starts and continues the meeting in which the characters discuss the new chapter. Created each time the drawer
   * opens. The discussion itself is stored in `plan.meeting`, and is shown again.
   */
  meeting: ChapterMeeting
  /**
   * The last request that started or continued the meeting (the discussion of the characters). The user may close the
   * drawer before the reply arrives. When the drawer opens again, it first waits for this reply.
   */
  meetingRequest?: Promise<unknown>
  /**
   * True if the characters cannot continue their discussion, because too few of those who took part are still in the
   * story. The user then has to choose characters for a new discussion, and the old one is not shown again.
   */
  needsNewAttendees?: boolean
  /** The id of the new chapter once it has been created. 0 if the reply did not contain it. */
  createdChapterId?: Id
  close(andOpenChapter?: boolean): void
  /** Opens the last step. Call it when the chapter has been created. */
  finish(chapterId?: Id): void
}

/**
 * Creates the state of the wizard that the drawer shows. The state stays in memory when the user closes the drawer,
 * because a result that the user has paid for may still arrive.
 */
function createDrawer(story: StoryDetail, draft: Partial<ChapterPlan> | null) {
  const isOver = ref(false)
  const plan = reactive<ChapterPlan>(fillMissingFields(emptyPlan(), draft))
  const newRequestState = () => usePaidRequest(() => drawer.isOpen())
  const membersWithIds = (ids: string[]) => drawer.members.filter((member) => ids.includes(idOf(member)))
  const drawer = reactive({
    story,
    lastChapter: null,
    plan,
    step: toRef(plan, 'step'),
    members: computed(() => membersOf(drawer.story)),
    appearingMembers: computed(() => membersWithIds(plan.appearing)),
    attendingMembers: computed(() => membersWithIds(plan.attending)),
    requests: { quest: newRequestState(), titles: newRequestState(), creation: newRequestState() },
    context: useCreationContext(story.worldview_id ?? 0),
    isOpen: () => false,
    close: () => {},
    finish(chapterId = 0) {
      drawer.createdChapterId = chapterId
      drawer.step = stepNumbers.done
      isOver.value = true
    },
  }) as unknown as ChapterDrawer

  return {
    drawer,
    isOver,
    unsavedDraft: computed(() => (isBegun(plan) ? plan : null)),
    open: (isOpen: IsWanted) => void (drawer.isOpen = isOpen),
  }
}

const key: InjectionKey<ChapterDrawer> = Symbol('chapter drawer')
export const useChapterDrawer = () => inject(key)!

/**
 * Continues the wizard that the user has left, or begins a new one. Call this in the drawer's component, because only
 * components inside the calling one can get the wizard with `useChapterDrawer`.
 */
export function provideChapterDrawer(
  story: StoryDetail,
  lastChapter: StoryChapter | null,
  close: ChapterDrawer['close'],
): ChapterDrawer {
  const { wizard, open } = usePersistentWizard(
    'world_chapter',
    String(story.id),
    (draft: Partial<ChapterPlan> | null) => createDrawer(story, draft),
  )
  open()
  // The reply to the creation of a chapter may have been lost. If the story now contains that chapter, finish the
  // wizard in which it was planned, and open a new wizard for the next chapter.
  if (hasBeenCreated(wizard.value!.drawer.plan, lastChapter)) {
    wizard.value!.drawer.finish(lastChapter!.id)
    open()
  }
  const { drawer } = wizard.value!
  Object.assign(drawer, { story, lastChapter, close })
  provide(key, drawer)
  return drawer
}
