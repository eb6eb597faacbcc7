import { reactive } from 'vue'
import type { StoryDrawer, StoryMeeting } from '../drawer'

/** What the characters say about the new story. Called with every opening of the drawer. */
export const useStoryMeeting: (drawer: StoryDrawer) => StoryMeeting = () =>
  reactive({
    taskId: '',
    running: false,
    discussion: [],
    cost: 0,
    heldBy: '',
    async start() {},
    async restore() {},
  })
