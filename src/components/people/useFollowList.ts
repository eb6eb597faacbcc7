import { reactive } from 'vue'
import { api } from '@/api'
import type { FollowListEntry } from '@/api/records/person'
import { usePagedList } from '@/composables/usePagedList'

export const followTypeLabels = { followers: '粉丝', following: '关注' }
/** Which accounts a list contains: those that follow a user, or those that the user follows. */
export type FollowType = keyof typeof followTypeLabels

export const useFollowList = (getQuery: () => { id: number | string; type: FollowType }) =>
  reactive(
    usePagedList<FollowListEntry>(({ page }) => {
      const { id, type } = getQuery()
      const loadPage = type === 'following' ? api.getFollowing : api.getFollowers
      return loadPage({ user_id: id, page, limit: 20 })
    }),
  )
