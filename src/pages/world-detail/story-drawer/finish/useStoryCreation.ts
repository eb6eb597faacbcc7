import { api } from '@/api'
import type { ApiReply, Id } from '@/api/records/reply'
import type { WorldStory } from '@/api/records/world'
import { hasSuccessCode, replyData, rowsOrEmpty } from '@/api/replies'
import { runCreationRequest } from '@/components/world/creation/request'
import { isSameTrimmed, createOnceSender } from '@/composables/send-once'
import { pendingOnDevice } from '@/composables/pending-on-device'
import { showGlobalToast } from '@/platform/dialogs'
import { isDefaultUsername, openUsernameGate } from '@/shell/username-gate'
import { idsAsJson, mainCharacterFields } from '../cast/members'
import type { StoryDrawer } from '../drawer'
import { buildStoryDescription } from '../quest/quest'

const minRetryIntervalMs = 5000
const prices = { ai: 10_000, system: 0, '': 0, titles: 1000 }
let lastTriedAt = -Infinity

const storyFields = ({ worldId, plan, meeting, context }: StoryDrawer) => {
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
    character_ids: idsAsJson(cast),
    ...mainCharacterFields(cast),
  }
}
type NewStory = ReturnType<typeof storyFields>

const loadStories = (worldId: Id) => api.getWorldStories({ worldview_id: worldId, page: 1, page_size: 50 })
const storiesIn = (reply: ApiReply) => rowsOrEmpty<WorldStory>(reply.data ?? reply)

const createStorySender = (worldId: Id, existingRows: () => WorldStory[] | null) =>
  createOnceSender<NewStory, WorldStory, { id?: Id }>({
    async send(story) {
      const reply = await api.createWorldStory(story)
      const { story_id, id } = replyData(reply)
      return { ...reply, data: { id: story_id || id } }
    },
    existingRows,
    async loadRows() {
      const reply = await loadStories(worldId)
      return { ...reply, data: storiesIn(reply) }
    },
    // If the reply was lost, the new story is found in the list by its title. Another user's story may have the same
    // title, but the list contains only public stories of other users, and a new story is private.
    isCreatedFrom: (row, { title }) => isSameTrimmed(row.title, title) && !Number(row.privacy_status),
    retryKey: ({ title, cover_image }) => [title, cover_image],
    ...pendingOnDevice(`unanswered_story:${worldId}`),
  })

/**
 * Call this when the wizard opens. If the reply to the creation of its story was lost, looks for the story. If the story
 * exists, opens it and resolves with true. The user might otherwise pay for another discussion of the characters.
 * Rejects if the service cannot be reached.
 */
export async function finishIfCreated(drawer: StoryDrawer) {
  const reply = await createStorySender(drawer.worldId, () => null).findCreated(storyFields(drawer))
  if (reply) drawer.finish(replyData(reply).id)
  return Boolean(reply)
}

/**
 * Creates the story in the last step of the wizard. The existing stories are loaded when the step opens, so that the
 * new one can be recognized if the reply is lost.
 */
export function useStoryCreation(drawer: StoryDrawer) {
  const { worldId } = drawer
  let existingStories: WorldStory[] | null = null
  loadStories(worldId).then(
    (reply) => hasSuccessCode(reply) && (existingStories = storiesIn(reply)),
    () => {},
  )
  const create = createStorySender(worldId, () => existingStories)

  async function finishStoryCreation() {
    const { form, cover } = drawer.plan
    if (drawer.requests.creation.running || !form.title.trim() || !cover.image) return
    if (isDefaultUsername())
      return openUsernameGate({ action: '创建故事', redirectTo: '/pages/novels/novels' })
    const remainingMs = lastTriedAt + minRetryIntervalMs - Date.now()
    if (remainingMs > 0) return showGlobalToast(`操作过于频繁，请 ${Math.ceil(remainingMs / 1000)} 秒后再试`)
    lastTriedAt = Date.now()
    await runCreationRequest(drawer, {
      requestName: 'creation',
      send: () => create(storyFields(drawer)),
      applyResult: ({ id }) => drawer.finish(id),
      refusedText: '创建失败',
      lacksCredits: () => false,
    })
  }

  return { finishStoryCreation }
}
