import { computed, inject, provide, reactive, ref, toRef, type InjectionKey } from 'vue'
import type { StillWanted } from '@/api/quote'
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
import { emptyPlan, isBegun, isThere, stepOf, type ChapterPlan } from './plan'

/** What all steps on the way to a chapter share. */
export interface ChapterDrawer extends CreationDrawer<'quest' | 'titles' | 'creation'> {
  /** As its page has it. */
  story: StoryDetail
  /** The chapter after which the new one comes; none in a new story. */
  lastChapter: StoryChapter | null
  plan: ChapterPlan
  members: StoryMember[]
  /** Of the members, in their order. */
  appearing: StoryMember[]
  attending: StoryMember[]
  /** A new one with every opening of the drawer; it goes on from the record in the plan. */
  meeting: ChapterMeeting
  /** The last request for a meeting: the plan knows what has begun only once it is answered. */
  meetingRequest?: Promise<unknown>
  /** Too few of those who have met are left: its author was told to choose, and is led there once. */
  needsOthers?: boolean
  /** Of the new chapter, once it exists; 0 where the service does not name it. */
  chapterId?: Id
  /** Leads to the new chapter if `enters`. */
  close(enters?: boolean): void
  finish(chapterId?: Id): void
}

/** It outlives the drawer on the screen: what was paid for arrives also while that is closed. */
function prepareChapter(story: StoryDetail, draft: Partial<ChapterPlan> | null) {
  const isOver = ref(false)
  const plan = reactive<ChapterPlan>(fillMissingFields(emptyPlan(), draft))
  const paidRun = () => usePaidRequest(() => drawer.isOpen())
  const among = (ids: string[]) => drawer.members.filter((member) => ids.includes(idOf(member)))
  const drawer = reactive({
    story,
    lastChapter: null,
    plan,
    step: toRef(plan, 'step'),
    members: computed(() => membersOf(drawer.story)),
    appearing: computed(() => among(plan.appearing)),
    attending: computed(() => among(plan.attending)),
    runs: { quest: paidRun(), titles: paidRun(), creation: paidRun() },
    context: useCreationContext(story.worldview_id ?? 0),
    isOpen: () => false,
    close: () => {},
    finish(chapterId = 0) {
      drawer.chapterId = chapterId
      drawer.step = stepOf.done
      isOver.value = true
    },
  }) as unknown as ChapterDrawer

  return {
    drawer,
    isOver,
    unsaved: computed(() => (isBegun(plan) ? plan : null)),
    open: (isOpen: StillWanted) => void (drawer.isOpen = isOpen),
  }
}

const key: InjectionKey<ChapterDrawer> = Symbol('chapter drawer')
export const useChapterDrawer = () => inject(key)!

/** In the frame of the drawer, for the steps in it. */
export function provideChapterDrawer(
  story: StoryDetail,
  lastChapter: StoryChapter | null,
  close: ChapterDrawer['close'],
): ChapterDrawer {
  const { wizard, open } = usePersistentWizard(
    'world_chapter',
    String(story.id),
    (draft: Partial<ChapterPlan> | null) => prepareChapter(story, draft),
  )
  open()
  if (isThere(wizard.value!.drawer.plan, lastChapter)) {
    wizard.value!.drawer.finish(lastChapter!.id)
    open()
  }
  const { drawer } = wizard.value!
  Object.assign(drawer, { story, lastChapter, close })
  provide(key, drawer)
  return drawer
}
