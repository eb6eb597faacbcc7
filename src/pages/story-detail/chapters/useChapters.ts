import { reactive } from 'vue'
import { api } from '@/api'
import type { StoryChapter } from '@/api/records/world-story'
import { usePagedList } from '@/composables/usePagedList'

export type Chapters = ReturnType<typeof useChapters>

export const useChapters = (story_id: number) =>
  reactive(usePagedList<StoryChapter>(({ page }) => api.getStoryChapters({ story_id, page, limit: 20 })))
