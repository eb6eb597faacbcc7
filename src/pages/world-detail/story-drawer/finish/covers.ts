import { api } from '@/api'
import { containsAny, storyCoverCreditKeywords } from '@/api/failure-keywords'
import { replyText } from '@/api/replies'
import { isPaymentRequired, runCreationRequest, topUpText } from '@/components/world/creation/request'
import { portraitByName } from '@/components/world/creation/titles'
import { isMain } from '../cast/members'
import type { StoryDrawer } from '../drawer'
import { everybodyIn, type StoryCover, type StoryPlan } from '../plan'
import { recommenderOf } from './titles'

export type CoverKind = 'ai' | 'system'

const aiPrice = 10_000
const noPortrait = '/default-avatar.png'

/** Whose face the AI may draw: who has recommended the title, or else the first main character. */
function referenceFor(plan: StoryPlan) {
  const lead = plan.cast.find(isMain)
  const portrait =
    portraitByName(everybodyIn(plan), recommenderOf(plan)) ||
    lead?.portrait_url ||
    lead?.portrait_thumb_url ||
    ''
  return portrait && portrait !== noPortrait ? { reference_image: portrait } : {}
}

/** What was paid for can still be had when another one takes its place. */
export function takeCover(plan: StoryPlan, cover: StoryCover) {
  const replaced = plan.cover.kind === 'ai' ? [plan.cover] : []
  plan.paidCovers = [...replaced, ...plan.paidCovers].filter(({ image }) => image !== cover.image)
  plan.cover = cover
}

/** The former cover stays until the new one has arrived. `question` is asked first. */
export function requestStoryCover(drawer: StoryDrawer, kind: CoverKind, question?: string) {
  const { worldId, plan, context } = drawer
  const { title, gender } = plan.form
  return runCreationRequest(drawer, {
    run: 'cover',
    ...(kind === 'ai' && {
      paidRequest: { kind: 'story_cover', subject: plan.quest.task_id },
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
        ...(kind === 'ai' && referenceFor(plan)),
      })
    },
    applyResult({ image_url, cover_url }) {
      const image = image_url || cover_url
      if (image) takeCover(plan, { image, kind, title: title.trim() })
      return Boolean(image)
    },
    refusedText: '封面生成失败',
    lacksCredits: (reply) =>
      isPaymentRequired(reply) || containsAny(replyText(reply, ''), storyCoverCreditKeywords),
    topUpQuestion: topUpText,
  })
}
