import { api } from '@/api'
import type { Id } from '@/api/records/reply'
import type { SuggestedTitles, TitleSuggestion } from '@/api/records/world-story'
import type { Speaker } from '@/components/meeting/speaker'
import { hasPendingRequest } from '@/composables/create-paid-request'
import { commonSteps } from './common-steps'
import { runCreationRequest, topUpText, type CreationDrawer, type CreationRequest } from './request'

interface TitlePlace extends CreationDrawer<'titles'> {
  plan: { quest: { task_id: Id }; titles: { suggestions: TitleSuggestion[] } }
}

/** `made` are those that the service had no part in. */
type Titles = SuggestedTitles & { made?: TitleSuggestion[] }

export interface TitleRequest extends Pick<
  CreationRequest<'titles', Titles>,
  'applyResult' | 'fallbackResult'
> {
  /** Of the order, as the device remembers it. */
  kind: string
  /** What the titles are called. */
  name: string
  /** What the service is told. */
  requestBody: () => Parameters<typeof api.generateStoryName>[0]
}

const generateTitles = (
  place: TitlePlace,
  { kind, requestBody, applyResult, fallbackResult }: TitleRequest,
  question: string,
) =>
  runCreationRequest(place, {
    run: 'titles',
    paidRequest: { kind, subject: place.plan.quest.task_id },
    question,
    send: (paidRequest) => api.generateStoryName(requestBody(), paidRequest),
    applyResult,
    fallbackResult,
    refusedText: '起名失败',
    topUpQuestion: topUpText,
  })

export const renewTitles = (place: TitlePlace, wanted: TitleRequest) =>
  generateTitles(place, wanted, `重新生成推荐${wanted.name}将再次消耗 1000 字包，是否继续？`)

/** Titles that are there already, also from an earlier quest, are not paid for again. */
export async function goToTitles(place: TitlePlace, wanted: TitleRequest) {
  const question = `进入起名环节将消耗 1000 字包来生成 5 个推荐${wanted.name}，是否继续？`
  const hasTitles =
    place.plan.titles.suggestions.length > 0 || (await generateTitles(place, wanted, question))
  // Where those that were ordered have no answer, the author can think of one.
  const isReady = hasTitles || hasPendingRequest({ kind: wanted.kind, subject: place.plan.quest.task_id })
  if (isReady && place.isOpen() && place.step === commonSteps.quest) place.step = commonSteps.title
}

/** The large picture of whoever among them has this name. */
export function portraitByName(people: readonly Speaker[], name: string) {
  const speaker = people.find((other) => other.name === name)
  return speaker?.portrait_url || speaker?.portrait_thumb_url || ''
}
