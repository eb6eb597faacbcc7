import { api } from '@/api'
import type { ApiReply, Id } from '@/api/records/reply'
import type { WorldStory } from '@/api/records/world'
import { hasSuccessCode, replyData, rowsOrEmpty } from '@/api/replies'
import { runCreationRequest } from '@/components/world/creation/request'
import { findOrConfirmRetry } from '@/composables/find-or-confirm-retry'
import { isSameTitle, sendOnce } from '@/composables/send-once'
import { pendingOnDevice } from '@/composables/pending-on-device'
import { showGlobalToast } from '@/platform/dialogs'
import { isDefaultUsername, openUsernameGate } from '@/shell/username-gate'
import { idsOf, mainFields } from '../cast/members'
import type { StoryDrawer } from '../drawer'
import { buildStoryDescription } from '../quest/quest'

const pause = 5000
const prices = { ai: 10_000, system: 0, '': 0, titles: 1000 }
let triedAt = -Infinity

const storyOf = ({ worldId, plan, meeting, context }: StoryDrawer) => {
  const { form, cast, cover, quest, titles } = plan
  const { story_quest, relationship_network, primary_category, secondary_category } = quest
  return {
    worldview_id: worldId,
    title: form.title.trim(),
    description: story_quest.background || buildStoryDescription(story_quest),
    tag: '主线',
    gender: form.gender,
    pen_name: context.penName,
    cover_image: cover.image,
    cover_type: cover.kind,
    primary_category,
    secondary_category,
    privacy_status: '0',
    word_cost: meeting.cost + prices[cover.kind] + (titles.suggestions.length ? prices.titles : 0),
    discussion_json: JSON.stringify(meeting.discussion),
    objectives_json: JSON.stringify(story_quest),
    relationship_network_json: relationship_network ? JSON.stringify(relationship_network) : '',
    character_ids: idsOf(cast),
    ...mainFields(cast),
  }
}
type NewStory = ReturnType<typeof storyOf>

/** For the last step of a story. What there is when it opens is not taken for the new story. */
export function useStoryCreation(drawer: StoryDrawer) {
  const { worldId } = drawer
  const load = () => api.getWorldStories({ worldview_id: worldId, page: 1, page_size: 50 })
  const storiesIn = (reply: ApiReply) => rowsOrEmpty<WorldStory>(reply.data ?? reply)
  let before: WorldStory[] | null = null
  load().then(
    (reply) => hasSuccessCode(reply) && (before = storiesIn(reply)),
    () => {},
  )

  const create = sendOnce<NewStory, WorldStory, { id?: Id }>({
    async send(story) {
      const reply = await api.createWorldStory(story)
      const { story_id, id } = replyData(reply)
      return { ...reply, data: { id: story_id || id } }
    },
    existingRows: () => before,
    async loadRows() {
      const reply = await load()
      return { ...reply, data: storiesIn(reply) }
    },
    // Nobody else sees a new story yet, so that one with its name is this author's.
    isCreatedFrom: (row, { title }) => isSameTitle(row.title, title) && !Number(row.privacy_status),
    compareBy: ({ title, cover_image }) => [title, cover_image],
    beforeRetry: findOrConfirmRetry,
    ...pendingOnDevice(`unanswered_story:${worldId}`),
  })

  async function finishStoryCreation() {
    const { form, cover } = drawer.plan
    if (drawer.runs.creation.running || !form.title.trim() || !cover.image) return
    if (isDefaultUsername())
      return openUsernameGate({ scene: '创建故事', redirectTo: '/pages/novels/novels' })
    const left = triedAt + pause - Date.now()
    if (left > 0) return showGlobalToast(`操作过于频繁，请 ${Math.ceil(left / 1000)} 秒后再试`)
    triedAt = Date.now()
    await runCreationRequest(drawer, {
      run: 'creation',
      send: () => create(storyOf(drawer)),
      applyResult: ({ id }) => drawer.finish(id),
      refusedText: '创建失败',
      lacksCredits: () => false,
    })
  }

  return { finishStoryCreation }
}
