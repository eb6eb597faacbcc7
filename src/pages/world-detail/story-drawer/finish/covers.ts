import { api } from '@/api'
import { containsAny, firstCoverCreditKeywords } from '@/api/failure-keywords'
import { replyText } from '@/api/replies'
import { isPaymentRequired, runCreationRequest, topUpQuestionFor } from '@/components/world/creation/request'
import { portraitByName } from '@/components/world/creation/titles'
import { isMain } from '../cast/members'
import type { StoryDrawer } from '../drawer'
import { allMembers, type StoryCover, type StoryPlan } from '../plan'
import { recommenderOf } from './titles'

export type CoverKind = 'ai' | 'system'

const aiPrice = 10_000
const defaultPortrait = '/default-avatar.png'

/**
 * Returns the portrait of the character that AI should draw on the cover: the character who recommended the chosen
 * title, or else the first main character.
 */
function referenceImageField(plan: StoryPlan) {
  const lead = plan.cast.find(isMain)
  const portrait =
    portraitByName(allMembers(plan), recommenderOf(plan)) ||
    lead?.portrait_url ||
    lead?.portrait_thumb_url ||
    ''
  return portrait && portrait !== defaultPortrait ? { reference_image: portrait } : {}
}

/** Replaces the cover of the plan. A paid cover is moved to `paidCovers`, where the user can choose it again. */
export function setCover(plan: StoryPlan, cover: StoryCover) {
  const replaced = plan.cover.kind === 'ai' ? [plan.cover] : []
  plan.paidCovers = [...replaced, ...plan.paidCovers].filter(({ image }) => image !== cover.image)
  plan.cover = cover
}

/**
 * Generates a cover. The current one stays until the new one has arrived. If there is a `question`, the user has to
 * confirm it first.
 */
export function requestStoryCover(drawer: StoryDrawer, kind: CoverKind, question?: string) {
  const { worldId, plan, context } = drawer
  const { title, gender } = plan.form
  return runCreationRequest(drawer, {
    requestName: 'cover',
    ...(kind === 'ai' && {
      paidRequestOptions: { kind: 'story_cover', subject: plan.quest.task_id },
      price: aiPrice,
    }),
    question,
    send(paidRequest) {
      if (kind === 'ai') paidRequest.markSent?.()
      return api.generateStoryCover({
        worldview_id: worldId,
        title,
        author_name: context.penName,
        cover_type: kind,
        category: context.worldName || (gender === 2 ? '言情' : '玄幻'),
        gender,
        objectives: JSON.stringify(plan.quest.story_quest),
        ...(kind === 'ai' && referenceImageField(plan)),
      })
    },
    applyResult({ image_url, cover_url }) {
      const image = image_url || cover_url
      if (image) setCover(plan, { image, kind, title: title.trim() })
      return Boolean(image)
    },
    refusedText: '封面生成失败',
    lacksCredits: (reply) =>
      isPaymentRequired(reply) || containsAny(replyText(reply, ''), firstCoverCreditKeywords),
    topUpQuestion: topUpQuestionFor,
  })
}
