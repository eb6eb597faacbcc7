import { hideLoading, showLoading } from '@/platform/dialogs'
import { topPage } from '@/platform/pages'

const titles: [words: RegExp, title: string][] = [
  [/audit|moderation|check_content|sensitive/i, 'AI 审核中，请稍候...'],
  [/generate|stream|ai_|cover|portrait/i, '生成中，请稍候...'],
  [/save|update|create|add|edit|confirm|change|reset/i, '保存中，请稍候...'],
  [/submit|publish|send|report|reply|withdraw|cancel/i, '提交中，请稍候...'],
]

export const loadingTitleFor = (action: string) =>
  titles.find(([words]) => words.test(action))?.[1] ?? '处理中，请稍候...'

export const actionOf = (url: string) =>
  new URLSearchParams(url.split(/\?(.*)/s)[1] ?? '').get('action') ?? ''

/** Requests that hold the indicator up. They share one, with the title of the first. */
let holders = 0

/** Raises the indicator for one request, until its page is left at the latest. Returns what lowers it. */
export function holdLoading(url: string) {
  if (++holders === 1) showLoading(loadingTitleFor(actionOf(url)))
  const pageEnds = topPage()?.hooks.unload
  let held = true
  const release = () => {
    pageEnds?.delete(release)
    if (held && --holders === 0) hideLoading()
    held = false
  }
  pageEnds?.add(release)
  return release
}
