import { ok, Refusal, required, type Endpoint } from '../../core/call.ts'
import { novelOf } from '../owned.ts'
import type { StoryParts } from '../rows.ts'

const listText = (list: unknown) => (typeof list === 'string' ? list : JSON.stringify(list ?? []))

/** Reads the fields of a short story from a request. Fields that are not in the request keep their stored values. */
export function storyPartsIn(body: Record<string, any>): Partial<StoryParts> {
  const parts: Partial<StoryParts> = {}
  for (const field of ['category', 'story_background', 'main_plot'] as const)
    if (field in body) parts[field] = String(body[field] ?? '')
  for (const field of ['protagonists', 'supportings'] as const)
    if (field in body) parts[field] = listText(body[field])
  if ('target_words' in body) parts.target_words = Number(body.target_words) || 0
  return parts
}

export const shortStory: Endpoint = {
  update_short_story: (call) => {
    const { body } = call
    const story = novelOf(call, body.novel_id)
    const title = required(body.title, '书名不能为空')
    const { author_name = '', idea = '' } = body
    Object.assign(story, { title, author_name, idea }, storyPartsIn(body))
    return ok(undefined, '保存成功')
  },

  update_short_story_content: (call) => {
    const { body } = call
    const story = novelOf(call, body.novel_id)
    if (typeof body.content !== 'string') throw new Refusal('缺少正文')
    story.content = body.content
    return ok(undefined, '保存成功')
  },
}
