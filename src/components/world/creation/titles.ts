import { api } from '@/api'
import type { Id } from '@/api/records/reply'
import type { SuggestedTitles, TitleSuggestion } from '@/api/records/world-story'
import type { Speaker } from '@/components/meeting/speaker'
import { hasPendingRequest } from '@/composables/create-paid-request'
import { commonSteps } from './common-steps'
import { runCreationRequest, topUpQuestionFor, type CreationDrawer, type CreationRequest } from './request'

interface TitleDrawer extends CreationDrawer<'titles'> {
  plan: { quest: { task_id: Id }; titles: { suggestions: TitleSuggestion[] } }
}

/** `fallbackTitles` are simple titles that the app has made by itself because the service failed. */
type Titles = SuggestedTitles & { fallbackTitles?: TitleSuggestion[] }

export interface TitleRequest extends Pick<
  CreationRequest<'titles', Titles>,
  'applyResult' | 'fallbackResult'
> {
  /** The `kind` under which the device remembers the paid request until its reply arrives, such as `story_titles`. */
  kind: string
  /** What the title is called on the screen: 书名 or 章节名. */
  titleWord: string
  requestBody: () => Parameters<typeof api.generateStoryName>[0]
}

const generateTitles = (
  drawer: TitleDrawer,
  { kind, requestBody, applyResult, fallbackResult }: TitleRequest,
  question: string,
) =>
  runCreationRequest(drawer, {
    requestName: 'titles',
    paidRequestOptions: { kind, subject: drawer.plan.quest.task_id },
    question,
    send: (paidRequest) => api.generateStoryName(requestBody(), paidRequest),
    applyResult,
    fallbackResult,
    refusedText: '起名失败',
    topUpQuestion: topUpQuestionFor,
  })

export const regenerateTitles = (drawer: TitleDrawer, request: TitleRequest) =>
  generateTitles(drawer, request, `重新生成推荐${request.titleWord}将再次消耗 1000 字包，是否继续？`)

/**
 * Opens the step in which the user chooses a title. If there are no suggested titles yet, AI generates them first,
 * which costs credits. Existing suggestions are kept, even if the quest (what the story or chapter is about) was
 * written again since.
 */
export async function openOrRequestTitles(drawer: TitleDrawer, request: TitleRequest) {
  const question = `进入起名环节将消耗 1000 字包来生成 5 个推荐${request.titleWord}，是否继续？`
  const hasTitles =
    drawer.plan.titles.suggestions.length > 0 || (await generateTitles(drawer, request, question))
  // If the reply with the titles was lost, the step opens all the same, because the user can also type a title there.
  const isReady = hasTitles || hasPendingRequest({ kind: request.kind, subject: drawer.plan.quest.task_id })
  if (isReady && drawer.isOpen() && drawer.step === commonSteps.quest) drawer.step = commonSteps.title
}

/** Returns the URL of the character's portrait, the large one if possible. Empty if nobody has this name. */
export function portraitByName(people: readonly Speaker[], name: string) {
  const speaker = people.find((other) => other.name === name)
  return speaker?.portrait_url || speaker?.portrait_thumb_url || ''
}
